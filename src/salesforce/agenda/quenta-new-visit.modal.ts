/*
 * Lets the user pick an account and creates an all-day visit for it on the date handed in. The
 * account popup fills `account`, and `createVisit` stores the event, queues its rows for sync and
 * closes the modal with `refresh: true`. That answer makes the agenda page load the day again,
 * while `close` gives no answer.
 */
import { Component, inject, input, signal } from '@angular/core';
import { IonContent, IonItem, IonLabel, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cafeOutline } from 'ionicons/icons';
import type { Account } from '../../data/entities/accounts';
import { StoreCalendarEventService } from '../../services/visits/store-calendar-event.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { BasePage } from '../../ui/base/base-page';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { type AccountChoice, SelectAccountPopup } from '../../visits/account-picker/select-account.popup';

/** Creates a visit outside of any plan. */
@Component({
  selector: 'new-visit',
  imports: [
    FooterButtonComponent,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    PickFieldComponent,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'newVisit.label' | translate" [icon]="icon" (closed)="close()" />
    <ion-content>
      <ion-list>
        <ion-item lines="full">
          <ion-label>
            <p>{{ 'newVisit.date' | translate }}</p>
            {{ date() }}
          </ion-label>
        </ion-item>
        <app-pick-field
          [attr.data-missing]="!account()?.id || null"
          [label]="'newVisit.account' | translate"
          [placeholder]="'newVisit.selectAccount' | translate"
          [value]="account()?.name"
          (pick)="onAccountSelect()"
        />
      </ion-list>
    </ion-content>
    <app-footer-button
      [text]="'newVisit.label' | translate"
      [disabled]="isBusy()"
      [lacks]="!account()?.id"
      (press)="createVisit()"
    />
  `,
  styles: `
    p {
      color: var(--app-text-muted);
      font-size: var(--app-text-small);
    }
  `,
})
export class QuentaNewVisitModal extends BasePage {
  /** "YYYY-MM-DD" */
  readonly date = input.required<string>();
  /**
   * Null until an account is chosen. The template marks the field as missing and tells the button
   * what it lacks as long as there is no id.
   */
  readonly account = signal<Account | null>(null);
  readonly icon = cafeOutline;

  private readonly jobQueueService = inject(JobQueueService);
  private readonly visitService = inject(VisitService);
  private readonly storeCalendarEventService = inject(StoreCalendarEventService);

  async onAccountSelect(): Promise<void> {
    // Tells the popup what is chosen now. Before the first choice the array holds a single
    // undefined, not nothing.
    const props = { selectedAccounts: [this.account()?.id] };
    await this.onListItemSelect<AccountChoice>(
      SelectAccountPopup,
      props,
      {},
      ({ account }) => account && this.account.set(account),
    );
  }

  async createVisit(): Promise<void> {
    const account = this.account();
    // Without an account the press ends here, before anything is stored or queued.
    if (!account?.id) return;
    await this.perform(async () => {
      // The fixed values mark the visit as ad hoc: it belongs to no plan, hence the null
      // `visitPlanUuid`, and it fills the whole day, as the modal asks for a date but no time.
      const visit = {
        account,
        date: this.date(),
        visitPlanUuid: null,
        syncToO365: true,
        isAllDayEvent: true,
        order: 100,
        isAdHoc: true,
      };
      // The callback receives the rows of the new event and turns them into a job for
      // `visitService`, so the queue deals with sending them. The message and the closing below
      // wait for this call; if it throws, neither happens and the modal stays open with the chosen
      // account.
      await this.storeCalendarEventService.createVisitPlanEvent(visit, rows =>
        this.jobQueueService.create(this.visitService, rows),
      );
      this.utility.presentI18nToast('newVisit.message.info.created', 'success');
      // The agenda page checks `refresh` before it reloads, so the new visit would not show up at
      // once without it.
      await this.modalController.dismiss({ refresh: true });
    }, 'new-visit');
  }

  async close(): Promise<void> {
    // Carries no data, so nothing tells the caller to refresh.
    await this.modalController.dismiss();
  }
}
