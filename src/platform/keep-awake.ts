export abstract class KeepAwake {
  abstract keepAwake(): Promise<void>;
  abstract allowSleepAgain(): Promise<void>;
}
