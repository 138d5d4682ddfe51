import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { SharedDataService } from '../../background/shared-data.service';

/** How much of the running sync is done. Bar and figure move as one, however fast the steps follow each other. */
@Component({
  selector: 'app-sync-bar',
  imports: [TranslatePipe],
  template: `
    <div
      role="progressbar"
      aria-valuemin="0"
      aria-valuemax="100"
      [attr.aria-valuenow]="percent()"
      [attr.aria-label]="'synchronisation.label' | translate"
      [style.--sync-percent]="percent()"
    ></div>
  `,
  styleUrl: './sync-bar.component.css',
})
export class SyncBarComponent {
  private readonly state = toSignal(inject(SharedDataService).watchSyncState(), { requireSync: true });
  readonly percent = computed(() => Math.round(this.state().progress * 100));
}
