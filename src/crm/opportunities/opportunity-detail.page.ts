/*
 * Shows one opportunity and lets the user edit it, move it through its phases, close it and reopen
 * it. There are two ways to the database. What is typed or picked changes the draft and waits for
 * the save of the base class, while phases and states go through performStep and store and are
 * written at once. Loading reads the record first, then the phases and competitors that depend on
 * it. The names shown beside ids come from joins, so each method that sets an id sets its name as
 * well.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { shownTime, utcNow } from '../../core/dates';
import { type Competitor, type Opportunity, OpportunityStatus } from '../../data/entities/links';
import type { Project } from '../../data/entities/projects';
import { allOf, among, live } from '../../data/sql/rules';
import { AccountOpportunityPhaseService } from '../../services/crm/account-opportunity-phase.service';
import { CompetitorService } from '../../services/crm/competitor.service';
import { opportunityJoins, OpportunityService } from '../../services/crm/opportunity.service';
import { ProjectService } from '../../services/specifications/project.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { EditPageBase } from '../../ui/base/edit-page-base';
import { CardComponent } from '../../ui/card/card.component';
import { RecordCardComponent } from '../../ui/card/record-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { AuthorshipComponent } from '../../ui/form/authorship.component';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { EditButtonComponent } from '../../ui/form/edit-button.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { NeededDirective } from '../../ui/form/needed.directive';
import { NumberFieldComponent } from '../../ui/form/number-field.component';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { StdListFieldComponent } from '../../ui/form/std-list-field.component';
import { setStdListItem } from '../../ui/form/std-list-item';
import { StdListSelectComponent } from '../../ui/form/std-list-select.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { YesNoFieldComponent } from '../../ui/form/yes-no-field.component';
import type { ListColumn } from '../../ui/list/list-source';
import { MemoryList } from '../../ui/list/memory-list';
import { permissions } from '../../ui/permissions/permissions';
import { pickRecord, type RecordPicker } from '../../ui/pickers/record-picker.modal';
import { accountPicker } from '../../ui/pickers/record-pickers';
import { CloseAccountOpportunityModalPage } from './close-account-opportunity-modal.page';
import { allowedBelow } from './opportunity-ibp-cascade';
import type { PhaseStep } from './opportunity-phases';
import { PhaseBarComponent } from './phase-bar.component';

type ShownOpportunity = Opportunity &
  Partial<
    Record<
      | `${'account' | 'project' | 'competitor' | 'originating_lead'}_name`
      | `${'phase' | 'status'}_value`
      | `${'owner' | 'created_by' | 'modified_by'}_fullname`,
      string | null
    >
  >;

/** A phase that the opportunity entered, and when. */
interface EnteredPhase {
  /**
   * Missing when the phase has no item on the device; the list then takes an empty text.
   */
  phase_value?: string | null;
  created_at: string | null;
}

/** Opportunities worth more are planned in detail. */
const IBP_THRESHOLD = 10_000;

const projectPicker: RecordPicker<Project> = {
  service: ProjectService,
  title: 'projects.label',
  loadingText: 'projects.message.info.loadingMore',
  text: 'name',
};

/** One opportunity: shown, edited, led through its phases, closed and reopened. */
@Component({
  selector: 'page-opportunity-detail',
  imports: [
    AuthorshipComponent,
    CardComponent,
    DateFieldComponent,
    EditButtonComponent,
    FormModeDirective,
    IonButton,
    NeededDirective,
    NumberFieldComponent,
    PhaseBarComponent,
    PickFieldComponent,
    RecordCardComponent,
    RecordPageComponent,
    ShownValueComponent,
    StdListFieldComponent,
    StdListSelectComponent,
    TextFieldComponent,
    TranslatePipe,
    YesNoFieldComponent,
  ],
  templateUrl: './opportunity-detail.page.html',
  styleUrl: './opportunity-detail.page.css',
})
export class OpportunityDetailPage extends EditPageBase<ShownOpportunity> {
  protected readonly dataSetService = inject(OpportunityService);
  protected override readonly source = { path: 'opportunity_uuid', joins: opportunityJoins };
  protected readonly messages = {
    invalid: 'opportunities.message.info.validate',
    saved: 'opportunities.message.info.saveSucceed',
  };

  /**
   * Phase and state are changed by steps, not typed into the form. A value stored elsewhere can
   * therefore replace them while the user edits: a colleague's closing shows, and a name typed
   * here stays.
   */
  protected override readonly followed: (keyof ShownOpportunity)[] = [
    ...(['status_id', 'status_value', 'phase_id', 'phase_value'] as const),
    ...(['close_reason_id', 'close_reason', 'lost_to_competitor_id'] as const),
  ];

  readonly status = OpportunityStatus;
  /**
   * Declared as constant so that each column keeps its literal type and can serve as a key of the
   * record.
   */
  readonly forecast = [
    { label: 'opportunities.form.year1', column: 'year_1_percentage' },
    { label: 'opportunities.form.year2', column: 'year_2_percentage' },
    { label: 'opportunities.form.year3', column: 'year_3_percentage' },
    { label: 'opportunities.form.year4', column: 'year_4_percentage' },
    { label: 'opportunities.form.year5', column: 'year_5_percentage' },
  ] as const;
  readonly may = permissions('show_sales_forecast_on_opportunity_detail_page_brisco_app');
  readonly competitors = signal<Competitor[]>([]);
  readonly competitorNames = computed(() =>
    this.competitors()
      .map(({ name }) => name)
      .join(', '),
  );
  /**
   * Kept in memory because an opportunity without an id has no stored history. changePhase adds to
   * these rows itself, so a step shows without another read.
   */
  readonly phases = new MemoryList<EnteredPhase>(
    () => this.readPhases(),
    ({ phase_value }) => phase_value ?? '',
  );
  readonly phaseColumns: ListColumn<EnteredPhase>[] = [
    { title: 'accountOpportunityPhases.phase', value: 'phase_value' },
    {
      title: 'accountOpportunityPhases.startDate',
      value: ({ created_at }) => shownTime(created_at),
    },
  ];
  /**
   * A template reaches only members of its class, so the imported function is made one.
   */
  readonly allowedBelow = allowedBelow;

  private readonly competitorService = inject(CompetitorService);
  private readonly phaseService = inject(AccountOpportunityPhaseService);
  private readonly stdLists = inject(StdListService);

  override async load(): Promise<void> {
    // Must come first: both reads below take the id or the competitors from the record that this
    // loads.
    await super.load();
    await Promise.all([this.phases.reload(), this.readCompetitors()]);
  }

  isClosed({ status_id }: Opportunity): boolean {
    return status_id === OpportunityStatus.CLOSED_AS_WON || status_id === OpportunityStatus.CLOSED_AS_LOST;
  }

  /** The classification matters for larger sales only. */
  isClassified({ estimated_yearly_value }: Opportunity): boolean {
    // The value must exceed the limit: 10,000 is not classified, 10,001 is. An empty value counts
    // as 0.
    return (estimated_yearly_value ?? 0) > IBP_THRESHOLD;
  }

  clearStdListSelection(opportunity: Opportunity, ...prefixes: string[]): void {
    // Takes several prefixes because one choice can invalidate more than one below it: a new owner
    // empties both the category and the sub-category.
    for (const prefix of prefixes) setStdListItem(opportunity, prefix, null);
  }

  async onAccountSelect(opportunity: ShownOpportunity): Promise<void> {
    const account = await pickRecord(this.overlays, accountPicker);
    // Closing the picker without a choice keeps the present account. The name is set with the id,
    // as the joined name would otherwise still be that of the account before.
    if (account) Object.assign(opportunity, { account_id: account.id, account_name: account.name });
    // The record is changed in place, which no signal notices, so the view has to be told.
    this.redraw();
  }

  async onProjectSelect(opportunity: ShownOpportunity): Promise<void> {
    const project = await pickRecord(this.overlays, projectPicker);
    if (project) Object.assign(opportunity, { project_id: project.id, project_name: project.name });
    this.redraw();
  }

  async onCompetitorSelect(opportunity: ShownOpportunity): Promise<void> {
    const competitor = await pickRecord<Competitor>(this.overlays, {
      service: CompetitorService,
      title: 'competitors.label',
      loadingText: 'competitors.message.info.loadingMore',
      text: 'name',
      // Competitors come with no sync, so they are fetched before the picker lists them. The
      // pickers for accounts and projects here need no such step.
      prepare: () => this.competitorService.downloadOnce(),
    });
    if (competitor) {
      // The joined competitor_name goes with competitor_brand_id, not with lost_to_competitor_id,
      // which is set on closing.
      Object.assign(opportunity, { competitor_brand_id: competitor.id, competitor_name: competitor.name });
    }
    this.redraw();
  }

  async onOriginatingLeadSelect(opportunity: ShownOpportunity): Promise<void> {
    // A lead is picked from the accounts, with the same picker as the customer.
    const lead = await pickRecord(this.overlays, accountPicker);
    if (lead) Object.assign(opportunity, { originating_lead_id: lead.id, originating_lead_name: lead.name });
    this.redraw();
  }

  changePhase(opportunity: ShownOpportunity, { id: phase_id, commercialProbability }: PhaseStep): Promise<void> {
    // The history entry is written before the opportunity, so if that fails, the phase stays as it
    // was. Entering the proposal phase, for example, stores its id, its name and a chance of 50
    // together.
    return this.performStep('phase_id', async () => {
      const phase_value = await this.nameOf(phase_id);
      // Without an id this is falsy, and the step goes on with the present time instead of a
      // stored entry.
      const entry = opportunity.id && { account_opportunity_id: opportunity.id, phase_id };
      // The history belongs to the server's number, which a new opportunity does not have yet.
      const { created_at } = entry ? await this.phaseService.upsertLocalP(entry) : { created_at: utcNow() };
      await this.store({ phase_id, phase_value, commercial_probability_percentage: commercialProbability });
      // Comes last, so a step that failed adds no row. The rows may not have been read yet, hence
      // the empty list, and a new array is what makes the signal report the change.
      this.phases.rows.update(rows => [...(rows ?? []), { phase_value, created_at }]);
    });
  }

  closeAsWon(): Promise<void> {
    return this.closeOpportunity(true);
  }

  closeAsLost(): Promise<void> {
    return this.closeOpportunity(false);
  }

  reopen(): Promise<void> {
    return this.performStep('status_id', async () => {
      // All that closing has set is emptied, so that no old reason or competitor stays with an
      // open opportunity.
      const cleared = { close_reason_id: null, close_reason: null, lost_to_competitor_id: null };
      await this.changeStatus(OpportunityStatus.OPEN, cleared);
      this.utility.presentI18nToast('opportunities.message.info.closeOpportunity.reopened', 'success');
    });
  }

  private async closeOpportunity(isWon: boolean): Promise<void> {
    // Only a lost opportunity can have gone to a competitor, so a won one offers none.
    const inputs = isWon ? {} : { competitors: this.competitors() };
    const reason = await this.overlays.open(CloseAccountOpportunityModalPage, inputs, 'bottom-popup');
    // The dialog was dismissed, which is no error and gets no message.
    if (!reason) return;
    // Both the text and the id are required; an answer with just a competitor is refused, and
    // nothing is stored.
    if (!reason.close_reason || !reason.close_reason_id) {
      this.utility.presentI18nToast('opportunities.message.info.closeOpportunity.fail', 'danger');
      return;
    }
    // The step starts after the dialog has been answered. If a colleague has changed the state
    // while it was open, the step is refused and their closing stands.
    await this.performStep('status_id', async () => {
      await this.changeStatus(isWon ? OpportunityStatus.CLOSED_AS_WON : OpportunityStatus.CLOSED_AS_LOST, reason);
      this.utility.presentI18nToast('opportunities.message.info.closeOpportunity.success', 'success');
    });
  }

  private async changeStatus(status_id: OpportunityStatus, changes: Partial<Opportunity>): Promise<void> {
    // The state comes after the other changes, so nothing in the dialog's answer can replace it.
    // Its name is looked up before the record is touched.
    await this.store({ ...changes, status_id, status_value: await this.nameOf(status_id) });
  }

  /** Phases and states are stored at once, with what is being edited. What could not be stored does not show. */
  private async store(changes: Partial<ShownOpportunity>): Promise<void> {
    // Needs a loaded record; the steps are taken from a page that already shows one.
    const draft = this.draft()!;
    const { record } = draft;
    // Remembers only the fields about to change. Putting back the whole record would also undo
    // what the user has typed in other fields.
    const before = Object.keys(changes).map(name => [name, Reflect.get(record, name)]);
    Object.assign(record, changes);
    try {
      await draft.save(this.dataSetService);
    } catch (error) {
      // After a failed move to the proposal phase the chance goes back from 50 to 35, and id and
      // name of the phase with it.
      Object.assign(record, Object.fromEntries(before));
      // Passed on so that the caller stops before it adds a phase or reports success, and so that
      // performStep learns of the failure.
      throw error;
    }
  }

  private async nameOf(id: number): Promise<string> {
    // An item that is not on the device gives an empty name instead of stopping the step.
    return (await this.stdLists.findOneLocalP({ id }))?.value ?? '';
  }

  private async readPhases(): Promise<EnteredPhase[]> {
    const id = this.record?.id;
    // Stored phases are found by the server's id, so before there is one the history is empty.
    return id ? firstValueFrom(this.phaseService.getAccountOpportunityPhasesHistoric(id)) : [];
  }

  /** No sync brings the competitors: the first opportunity that names some asks for them. */
  private async readCompetitors(): Promise<void> {
    const ids = this.record?.competitors ?? [];
    // A function, because the same query runs again after the download.
    const read = () => this.competitorService.findLocalWhereP(allOf(live(), among('id', ids)));
    this.competitors.set(await read());
    // Nothing is fetched when the opportunity names no competitors or when at least one of them is
    // already on the device.
    if (!ids.length || this.competitors().length) return;
    try {
      await this.competitorService.downloadOnce();
      this.competitors.set(await read());
      // Reads the record again so that its joined competitor name can be filled. It calls the base
      // class, because the load of this class would read the phases and competitors once more.
      if (this.competitors().length) await super.load();
    } catch (error) {
      // A failed download, offline for example, is only logged: the opportunity stays usable, just
      // without these names.
      void this.logger.warn(
        { section: 'opportunity', error_message: String(error) },
        'No competitors could be fetched.',
      );
    }
  }
}
