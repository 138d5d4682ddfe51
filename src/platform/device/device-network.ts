import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { Network } from '../network';

@Injectable()
export class DeviceNetwork extends Network {
  readonly changes = new Subject<boolean>();
  online = navigator.onLine;

  constructor() {
    super();
    void this.follow();
  }

  private async follow(): Promise<void> {
    const { Network: network } = await import('@capacitor/network');
    await network.addListener('networkStatusChange', ({ connected }) => this.report(connected));
    this.report((await network.getStatus()).connected);
  }

  /** Moving from one network to another is no event. */
  private report(connected: boolean): void {
    if (connected === this.online) return;
    this.online = connected;
    this.changes.next(connected);
  }
}
