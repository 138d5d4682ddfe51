import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { firstValueFrom } from 'rxjs';
import { Network } from '../../platform/network';
import { AccountService } from '../../services/accounts/account.service';
import { CampaignService } from '../../services/surveys/campaign.service';
import { AuthService } from '../../services/users/auth.service';
import { VisitService } from '../../services/visits/visit.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { DateTimeFieldComponent } from '../../ui/form/date-time-field.component';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { type SelectChoice, SelectFieldComponent } from '../../ui/form/select-field.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { StdListSelectComponent } from '../../ui/form/std-list-select.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { pickRecord } from '../../ui/pickers/record-picker.modal';
import { accountPicker } from '../../ui/pickers/record-pickers';
import { campaignChoices, newRemoteVisit, type NewVisitForm } from './new-visit';
import { withStart } from './visit-time';

type Suggestion = Partial<Record<'subject' | 'location', string | null>>;

/** Creates a visit on the server, which is why it needs a connection. */
@Component({
  selector: 'modal-new-visit',
  imports: [
    DateTimeFieldComponent,
    FooterButtonComponent,
    IonContent,
    IonList,
    PickFieldComponent,
    PopupHeaderComponent,
    SelectFieldComponent,
    ShownValueComponent,
    StdListSelectComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './new-visit.modal.html',
})
export class NewVisitModal extends BasePage implements OnInit {
  readonly reply = reply<{ createSucceed?: boolean }>(() => this.visit);
  /** Local date and time; now when absent. */
  readonly start = input<string>();
  readonly accountId = input<number>();
  readonly campaignId = input<number>();
  readonly campaigns = signal<SelectChoice<number | null>[]>([]);
  visit: NewVisitForm = { start_time: '', end_time: '' };

  private readonly accounts = inject(AccountService);
  private readonly authService = inject(AuthService);
  private readonly campaignService = inject(CampaignService);
  private readonly network = inject(Network);
  private readonly visits = inject(VisitService);
  private readonly loads = new LatestLoad();
  /** What the account of before has filled in. */
  private suggested: Suggestion = {};

  async ngOnInit(): Promise<void> {
    const start = dayjs(this.start());
    this.visit = { start_time: start.format(), end_time: start.add(1, 'hour').format() };
    const id = this.accountId();
    if (!id) return;
    const account = await this.accounts.findOneLocalP({ id });
    Object.assign(this.visit, { account_id: id, ...(account && { account_name: account.name }) });
    if (account) this.suggest({ subject: account.name });
    this.redraw();
    if (this.campaignId()) await this.onAccountSelectedChange(false);
  }

  setStart(start: string): void {
    const { end } = withStart({ start, end: this.visit.end_time }, start);
    Object.assign(this.visit, { start_time: start, end_time: end });
  }

  async onAccountSelect(): Promise<void> {
    const account = await pickRecord(this.overlays, accountPicker);
    if (!account) return;
    Object.assign(this.visit, { account_id: account.id, account_name: account.name });
    await this.onAccountSelectedChange();
  }

  async onAccountSelectedChange(clearsCampaign = true): Promise<void> {
    const { account_id } = this.visit;
    if (clearsCampaign) this.visit.campaign_visit_id = null;
    if (!account_id) return;
    const isLatest = this.loads.begin();
    const [targets, account] = await Promise.all([
      firstValueFrom(this.campaignService.getActiveCampaignsByAccount(account_id)),
      firstValueFrom(this.accounts.getAccountById(account_id)),
    ]);
    if (!isLatest()) return;
    this.campaigns.set(campaignChoices(targets));
    if (account) this.suggest({ subject: account.name, location: account.primary_address });
    this.redraw();
  }

  async createVisit(): Promise<void> {
    if (this.isBusy()) return;
    if (!this.network.online) {
      this.utility.presentI18nToast('visits.message.network.noConnection', 'warning');
      return;
    }
    await this.perform(async () => {
      const loading = await this.utility.presentI18nLoadingP('visits.form.message.createNewVisit');
      try {
        await this.saveVisitRemote();
      } finally {
        await loading.dismiss();
      }
    }, 'create-visit-remote');
  }

  /** What the user has typed stays when he picks an account. */
  private suggest(texts: Suggestion): void {
    for (const name of ['subject', 'location'] as const) {
      const entered = this.visit[name];
      if (!entered || entered === this.suggested[name]) Object.assign(this.visit, { [name]: texts[name] });
    }
    this.suggested = texts;
  }

  protected override tellFailure(error: unknown, section: string): Promise<unknown> {
    return this.handleError(error, section, 'message.error.api');
  }

  private async saveVisitRemote(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    await firstValueFrom(this.visits.createRemoteVisit(newRemoteVisit(user!.id!, this.visit)));
    this.utility.presentI18nToast('visits.message.info.savedSucceed', 'success');
    await this.reply.answer({ createSucceed: true });
  }
}
