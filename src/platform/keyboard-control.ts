export abstract class KeyboardControl {
  abstract hide(): Promise<void>;
}
