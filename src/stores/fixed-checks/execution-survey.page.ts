import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent, IonHeader, IonIcon, IonItem, IonRadio, IonRadioGroup, IonTextarea } from '@ionic/angular';
import { cameraOutline } from 'ionicons/icons';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { BackButtonComponent } from '../../ui/toolbar/back-button.component';
import { type CheckQuestion, fixedChecks } from './fixed-checks';

/** The questions of one check. The answers are kept nowhere. */
@Component({
  selector: 'sfa-execution-survey',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    CardComponent,
    IonContent,
    IonHeader,
    IonIcon,
    IonItem,
    IonRadio,
    IonRadioGroup,
    IonTextarea,
    PageColumnComponent,
  ],
  templateUrl: './execution-survey.page.html',
  styleUrl: './execution-survey.page.css',
})
export class SfaExecutionSurveyPage {
  private readonly params = toSignal(inject(ActivatedRoute).queryParamMap);
  private readonly check = computed(() => fixedChecks.find(({ type }) => type === Number(this.params()?.get('type'))));
  readonly headerTxt = computed(() => this.check()?.title ?? '');
  /** Copies, so that the page starts anew each time. */
  readonly questions = computed(() => (this.check()?.questions ?? []).map(question => ({ ...question })));
  readonly icon = cameraOutline;
  readonly remarks = [
    { label: 'Remarks', placeholder: 'Remark' },
    { label: 'Comments', placeholder: 'Comments' },
  ];

  answerQuestions(question: CheckQuestion, answer: boolean): void {
    question.answer = answer;
  }
}
