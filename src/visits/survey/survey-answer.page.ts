/*
 * Connects the screen with a SurveyEditor of its own, which holds questions, answers and response
 * as signals. The page turns the address into the ids that the editor loads by, asks before
 * finalising or clearing, and finds the way back. Loading starts at construction and again
 * whenever the database is opened. Leaving hands over to the editor, which stores what is still
 * unsaved and lets the uploads go.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton, IonContent, IonFooter, IonToolbar, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline } from 'ionicons/icons';
import { oneAtATime } from '../../core/one-at-a-time';
import { SubscriberBase } from '../../core/subscriber-base';
import { SurveyService } from '../../services/surveys/survey.service';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { UtilityService } from '../../ui/feedback/utility.service';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { LacksDirective } from '../../ui/form/lacks.directive';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { ProgressBarComponent } from '../../ui/notice/progress-bar.component';
import { askBeforeLosing } from '../../ui/unsaved/unsaved-input';
import { countAnswered, isComplete, isWrong } from './answer-codec';
import { type AskedQuestion, SurveyEditor } from './survey-editor';
import { SurveyQuestionComponent } from './survey-question.component';

/**
 * Fills in a survey about a visit. The address names the survey by its server id and a campaign, or by its uuid alone:
 * the latter from visits of the CRM edition.
 */
@Component({
  selector: 'app-survey-answer',
  imports: [
    FormModeDirective,
    IonButton,
    IonContent,
    IonFooter,
    IonToolbar,
    LacksDirective,
    NoticeComponent,
    PageColumnComponent,
    ProgressBarComponent,
    SalesHeaderComponent,
    SurveyQuestionComponent,
    TranslatePipe,
  ],
  providers: [SurveyEditor],
  templateUrl: './survey-answer.page.html',
  styleUrls: ['./survey-answer.page.css', '../footer-actions.css'],
})
export class SurveyAnswerPage extends SubscriberBase {
  readonly editor = inject(SurveyEditor);
  readonly icon = alertCircleOutline;
  readonly answered = computed(() => countAnswered(this.editor.answers()));
  readonly canComplete = computed(() => isComplete(this.editor.questions(), this.editor.answers()));

  /** What holds the survey open. */
  missing(question: AskedQuestion): true | 'wrong' | null {
    const answers = this.editor.answers();
    // Comes first so that a refused number is marked even in an optional question. Everything else
    // is judged by the rule for the whole survey, applied to this one question.
    if (isWrong(answers.get(question.id!))) return 'wrong';
    return isComplete([question], answers) ? null : true;
  }

  private readonly utility = inject(UtilityService);
  private readonly navigation = inject(NavController);
  /**
   * Has to stand above the fields that read the address, since field initialisers run from top to
   * bottom.
   */
  private readonly address = inject(ActivatedRoute).snapshot.paramMap;
  private readonly surveys = inject(SurveyService);
  private readonly surveyUuid = this.address.get('surveyUuid');
  /**
   * Where finalising leads when there is no earlier page to go back to.
   */
  readonly backHref = this.surveyUuid ? '/' : '/sfa-quenta/agenda';
  /** A visit that was never sent has none. */
  readonly visitId = this.read('respondableId');
  /**
   * With a uuid it stays undefined and the search ignores campaigns. With a server id it is a
   * number, and 0 means campaign 0.
   */
  private readonly campaignId = this.surveyUuid ? undefined : this.read('campaignId');

  constructor() {
    super();
    askBeforeLosing(() => this.editor.refused());
    this.subscribers = [this.events.subscribe('database:opened', () => this.load())];
    void this.load();
  }

  /**
   * Not awaited, so the page goes while the editor may still be writing.
   */
  ionViewWillLeave(): void {
    void this.editor.leave();
  }

  async load(): Promise<void> {
    const survey = this.surveyUuid ? await this.surveys.getSurveyByUuidP(this.surveyUuid) : null;
    // A uuid that isn't found falls through to the id in the address. If that is absent too, the
    // id is 0 and the editor reports the failure.
    const surveyId = survey?.id ?? this.read('id');
    if (this.visitId) await this.editor.load({ surveyId, visitId: this.visitId, campaignId: this.campaignId });
    else this.editor.failure.set('surveyQuestions.visitNotSent');
  }

  /**
   * The page stays open when the user declines or when storing fails. After success the response
   * is complete, so leaving the page finds nothing to edit and shows no further toast.
   */
  readonly complete = oneAtATime(async () => {
    if (!(await this.utility.confirm('surveys.message.dialog.completeSurvey'))) return;
    if (!(await this.editor.complete(this.campaignId))) return;
    if (!(await this.navigation.pop())) await this.navigation.navigateBack(this.backHref);
  });

  async clearResponses(): Promise<void> {
    if (await this.utility.confirm('surveys.message.dialog.clearSurvey', null, true)) this.editor.clear();
  }

  /** 0 when the address names none. */
  private read(name: string): number {
    // "30" gives 30; "null" gives NaN and an absent name gives null, and both end as 0.
    return Number(this.address.get(name)) || 0;
  }
}
