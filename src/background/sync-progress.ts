/** Opens the screen that shows how far a sync is. */
export abstract class SyncProgress {
  abstract present(): Promise<void>;
}
