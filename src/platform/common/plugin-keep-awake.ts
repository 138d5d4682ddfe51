import { Injectable } from '@angular/core';
import { KeepAwake } from '../keep-awake';

/** Where the screen cannot be kept awake (a hidden page, an old browser) the work goes on without it. */
@Injectable()
export class PluginKeepAwake extends KeepAwake {
  async keepAwake(): Promise<void> {
    try {
      await (await import('@capacitor-community/keep-awake')).KeepAwake.keepAwake();
    } catch {
      return;
    }
  }

  async allowSleepAgain(): Promise<void> {
    try {
      await (await import('@capacitor-community/keep-awake')).KeepAwake.allowSleep();
    } catch {
      return;
    }
  }
}
