export abstract class EmailComposer {
  /** Opens a new message to this recipient. */
  abstract compose(recipient: string): Promise<void>;
}
