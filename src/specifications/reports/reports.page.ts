import { Component, inject, signal } from '@angular/core';
import { IonButton, IonIcon, IonItem, IonRadio, IonRadioGroup, IonToggle, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { chatbubbleOutline, eyeOutline, mailOutline, reorderThree } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { addressBelow } from '../../core/address';
import { environment } from '../../core/environment';
import { officeViewOf } from '../../core/office-view';
import { HttpNativeService } from '../../core/http-native.service';
import { Translator } from '../../core/translator';
import { QueueJobPriority } from '../../data/entities/system';
import { allOf, is, live } from '../../data/sql/rules';
import { InAppBrowser } from '../../platform/in-app-browser';
import { Network } from '../../platform/network';
import type {
  GenerationAnswer,
  ReportChapter,
  ReportDocument,
} from '../../services/specifications/reports/report-records';
import { SpecificationDocumentService } from '../../services/specifications/reports/specification-document.service';
import { SpecificationReportService } from '../../services/specifications/reports/specification-report.service';
import { VaruredidPermissionsService } from '../../services/specifications/varuredid-permissions.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { UPLOAD } from '../../sync/job-queue/job-request';
import { RefusedRecords } from '../../sync/refused-records';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { ReorderListComponent } from '../../ui/list/reorder-list.component';
import { LacksDirective } from '../../ui/form/lacks.directive';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { permissions } from '../../ui/permissions/permissions';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { StateLabelComponent } from '../../ui/state/state-label.component';
import { SpecificationBasePage } from '../tabs/specification-base.page';
import { ChosenTemplates } from './chosen-templates.service';
import { DebounceClickDirective } from './debounce-click.directive';
import { ReportMessageModal } from './report-message.modal';
import { offeredChapters, reportDocuments } from './report-choices';
import { ReportEmailComposerModal } from './report-email.modal';
import { ReportWarningsModal } from './report-warnings.modal';
import { type ShownReport, toShownReport } from './shown-report';

/** Seconds that the user waits for the templates at most. */
const TIMEOUT = 30;
const INFO = 'reports.message.info';
const ERROR = 'reports.message.error';
const LACKS_ENTRIES = 'reports.message.dialog.lacksEntries';
const APPROVAL = 'submitReportToApproval';
const WARNINGS = 'show_report_warnings_modal_to_handle_dgs_warnings_brisco_app';

/** Has reports of a specification made, and shows, sends and submits those that there are. */
@Component({
  selector: 'page-reports',
  imports: [
    CardComponent,
    DateFormatPipe,
    DebounceClickDirective,
    IonButton,
    IonIcon,
    IonItem,
    IonRadio,
    IonRadioGroup,
    IonToggle,
    LacksDirective,
    NoticeComponent,
    RecordPageComponent,
    ReorderListComponent,
    StateLabelComponent,
    TranslatePipe,
  ],
  templateUrl: './reports.page.html',
  styleUrl: './reports.page.css',
})
export class ReportsPage extends SpecificationBasePage {
  /** Undefined until they are read. */
  readonly documentTemplates = signal<ReportDocument[] | undefined>(undefined);
  readonly specificationAttachments = signal<ReportDocument[]>([]);
  readonly reportChapters = signal<ReportChapter[]>([]);
  readonly selectedTemplate = signal<ReportDocument | null>(null);
  readonly specificationReports = signal<ShownReport[] | undefined>(undefined);
  readonly reordering = signal(false);
  /** Reports whose approval was asked for by a job that still waits. */
  readonly submitted = signal<ReadonlySet<string>>(new Set());
  readonly may = permissions('request_attachment_approval_brisco_app', WARNINGS);
  readonly icons = { comment: chatbubbleOutline, email: mailOutline, reorder: reorderThree, view: eyeOutline };

  private readonly reportService = inject(SpecificationReportService);
  private readonly documentService = inject(SpecificationDocumentService);
  private readonly countryPermissions = inject(VaruredidPermissionsService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly refusedRecords = inject(RefusedRecords);
  private readonly httpNative = inject(HttpNativeService);
  private readonly network = inject(Network);
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly translator = inject(Translator);
  private readonly navigation = inject(NavController);
  private readonly chosenTemplates = inject(ChosenTemplates);
  private notice?: HTMLIonModalElement;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.subscribers.push(
      this.events.subscribe('report:generated', answer => this.onGenerated(answer)),
      this.events.subscribe('report:failed', () => this.closeNotice()),
      this.events.subscribe('report:updated', () => this.getLocalReports()),
      // It brings reports whose record could not be read when they were made.
      this.events.subscribe('sync:finished', () => this.specificationReports() && this.getLocalReports()),
      this.events.subscribe('queue:changed', () => this.readSubmitted()),
    );
    this.readSubmitted();
  }

  override async initialise(): Promise<void> {
    await super.initialise();
    const specification = this.specification();
    if (!specification) return;
    const hidesParts = await firstValueFrom(this.countryPermissions.isUserFromUK());
    this.reportChapters.set(offeredChapters(specification, hidesParts));
    while (!(await this.initialiseReports())) {
      if (await this.asksAgain()) continue;
      await this.navigation.navigateRoot(`/specifications/detail/${specification.uuid}`, { animated: false });
      return;
    }
  }

  setTemplate(id: number): void {
    const templates = (this.documentTemplates() ?? []).map(template => ({ ...template, checked: template.id === id }));
    this.documentTemplates.set(templates);
    this.selectedTemplate.set(templates.find(({ checked }) => checked) ?? null);
    this.chosenTemplates.set(this.specification()!.uuid, id);
  }

  /** Whoever taps again until the notice shows means the same report. */
  async generateReport(): Promise<void> {
    if (!this.notice) await this.perform(() => this.orderReport(), 'generate-report');
  }

  async viewSpecificationReportOnline({ uuid }: ShownReport): Promise<void> {
    const { api } = environment;
    const document_url = addressBelow(`${api.baseUrl}/${api.prefix}/attachments`, uuid, 'download');
    const office_view_url = officeViewOf(document_url);
    void this.logger.debug({ section: 'specification-report', document_url, office_view_url }, 'Loading office file');
    await this.attempt(() => this.inAppBrowser.open(office_view_url, { clearCache: true }), 'specification-report');
  }

  async openEmailComposer({ uuid }: ShownReport): Promise<void> {
    const specificationUuid = this.specification()!.uuid;
    await this.overlays.open(ReportEmailComposerModal, { specificationUuid, reportUuid: uuid });
  }

  async sendReportToApproval({ uuid }: ShownReport): Promise<void> {
    if (this.submitted().has(uuid)) return;
    this.submitted.update(uuids => new Set([...uuids, uuid]));
    await this.jobQueue.dispatch({
      name: 'report_submitted_approval',
      event: APPROVAL,
      eventParams: { reportUuid: uuid, uiFeedback: true },
      priority: QueueJobPriority.LOW,
      finishMessage: { success: `${INFO}.submitted` },
    });
  }

  async openApprovalComment({ id }: ShownReport): Promise<void> {
    const text = await this.reportService.findApprovalComment(id);
    const defaultText = `${INFO}.noCommentsAvailable`;
    await this.overlays.open(ReportMessageModal, { title: `${INFO}.comment`, defaultText, text });
  }

  /** False when something did not arrive; what was there before stays. */
  async initialiseReports(): Promise<boolean> {
    const loading = await this.utility.presentI18nLoadingP(`${INFO}.loading`);
    this.httpNative.setRequestTimeout(TIMEOUT);
    try {
      await Promise.all([this.getLocalReports(), this.getRemoteSpecificationDocuments()]);
      return true;
    } catch (error) {
      void this.logger.warn({ section: 'specification-report', error: String(error) }, 'The reports were not loaded.');
      return false;
    } finally {
      this.httpNative.setRequestTimeout();
      await loading.dismiss();
    }
  }

  async getLocalReports(): Promise<void> {
    const specification_id = this.specification()?.id;
    const ofSpecification = allOf(live(), is('specification_id', specification_id ?? null));
    const newestFirst = { ...ofSpecification, orderBy: { sort: 'created_at', order: 'DESC' as const } };
    const reports = specification_id ? await this.reportService.findLocalWhereP(newestFirst) : [];
    this.specificationReports.set(reports.map(toShownReport));
  }

  async getRemoteSpecificationDocuments(): Promise<void> {
    const { uuid, system_set_id } = this.specification()!;
    const found = await firstValueFrom(this.documentService.findRemoteDocuments(system_set_id!));
    const { templates, attachments } = reportDocuments(found);
    this.documentTemplates.set(templates);
    this.specificationAttachments.set(attachments);
    const chosen = this.chosenTemplates.get(uuid);
    if (chosen) this.setTemplate(chosen);
  }

  /** The server makes the report of what it has: whatever still waits goes up before. */
  private async orderReport(): Promise<void> {
    if (!(await this.mayLackEntries())) return;
    const priority = await this.findPriority();
    this.jobQueue.retryNow();
    const work = {
      event: 'generateSpecificationReport',
      eventParams: {
        specificationId: this.specification()!.id,
        template: this.selectedTemplate(),
        reportChapters: this.reportChapters(),
        attachments: this.specificationAttachments().filter(({ selected }) => selected),
        uiFeedback: true,
      },
    };
    if (!this.jobQueue.isWaiting(work)) {
      await this.jobQueue.dispatch({
        ...work,
        name: 'specification_report_generation',
        priority,
        finishMessage: { success: `${INFO}.generatedSuccessfully` },
      });
    }
    const [title, defaultText] = this.network.online ? ['generating', 'requested'] : ['waiting', 'requestedOffline'];
    this.notice = await this.modalController.create({
      component: ReportMessageModal,
      componentProps: { title: `${INFO}.${title}`, defaultText: `${INFO}.${defaultText}` },
    });
    void this.notice.onDidDismiss().then(() => (this.notice = undefined));
    await this.notice.present();
  }

  /** Behind all changes it would wait for ever while photos of other records hang. */
  private async findPriority(): Promise<QueueJobPriority> {
    const waiting = this.jobQueue.waitingFor(UPLOAD).map(({ uuid }) => uuid as string);
    const needed = await this.specificationService.countInReport(this.specification()!, waiting);
    return needed || !this.network.online ? QueueJobPriority.LAST : QueueJobPriority.LOW;
  }

  /** The user may be writing an e-mail by now: only the notice that this replaces is closed. */
  private async onGenerated({ warnings = [] }: GenerationAnswer): Promise<void> {
    await this.closeNotice();
    await this.getLocalReports();
    const shown = warnings.filter(({ type }) => type === 'tag_split');
    if (shown.length && this.may()[WARNINGS]) await this.overlays.open(ReportWarningsModal, { warnings: shown });
  }

  /** What the server has not taken would be missing, and the report would look complete. */
  private async mayLackEntries(): Promise<boolean> {
    const found = await Promise.all([this.jobQueue.findGivenUp(), this.refusedRecords.findRecords()]);
    const missing = [...new Set(found.flat())].filter(uuid => !this.jobQueue.isUploadQueued(uuid));
    const number = await this.specificationService.countInReport(this.specification()!, missing);
    if (!number) return true;
    const texts = await this.utility.getDialogTranslations(LACKS_ENTRIES, ['title', 'buttons']);
    const message = await this.translator.translate(`${LACKS_ENTRIES}.message`, { number });
    return this.utility.ask({ ...texts, message });
  }

  private readSubmitted(): void {
    this.submitted.set(new Set(this.jobQueue.waitingFor(APPROVAL).map(({ reportUuid }) => reportUuid as string)));
  }

  private async closeNotice(): Promise<void> {
    await this.notice?.dismiss();
  }

  private async asksAgain(): Promise<boolean> {
    const [title, message, no, yes] = await Promise.all(
      [`${ERROR}.title`, `${ERROR}.reportFail`, 'buttons.back', 'buttons.retry'].map(key =>
        this.translator.translate(key),
      ),
    );
    return this.utility.ask({ title, message, buttons: { no, yes }, mustAnswer: true });
  }
}
