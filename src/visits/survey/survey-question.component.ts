import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import {
  IonButton,
  IonCheckbox,
  IonIcon,
  IonInput,
  IonRadio,
  IonRadioGroup,
  IonSelect,
  IonSelectOption,
  IonTextarea,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cameraOutline, closeCircle, trashOutline } from 'ionicons/icons';
import type { Product } from '../../data/entities/orders';
import { SurveyQuestionType } from '../../data/entities/surveys';
import type { Attachment } from '../../data/entities/tasks';
import { allOf, is, live } from '../../data/sql/rules';
import { ProductService } from '../../services/products/product.service';
import { UtilityService } from '../../ui/feedback/utility.service';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { DataPictureComponent } from '../../ui/picture/data-picture.component';
import { pickRecord } from '../../ui/pickers/record-picker.modal';
import { SingleChoiceModal } from '../../ui/pickers/single-choice.modal';
import {
  type ChosenProduct,
  isNoNumber,
  isWrong,
  type Money,
  numberEntry,
  type Pictures,
  type Ticks,
} from './answer-codec';
import { type AskedQuestion, SurveyEditor } from './survey-editor';

const MANY_OPTIONS = 5;
const { NUMBER, QUANTITY, PERCENTAGE } = SurveyQuestionType;

/** One question with the control of its type. */
@Component({
  selector: 'app-survey-question',
  imports: [
    DataPictureComponent,
    DateFieldComponent,
    IonButton,
    IonCheckbox,
    IonIcon,
    IonInput,
    IonRadio,
    IonRadioGroup,
    IonSelect,
    IonSelectOption,
    IonTextarea,
    NgTemplateOutlet,
    PickFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './survey-question.component.html',
  styleUrl: './survey-question.component.css',
  host: { '(focusout)': 'editor.leaveQuestion()' },
})
export class SurveyQuestionComponent {
  readonly question = input.required<AskedQuestion>();
  readonly types = SurveyQuestionType;
  readonly icons = { cameraOutline, closeCircle, trashOutline };
  readonly options = computed(() => Object.entries(this.question().meta.dropdown_options ?? {}));
  readonly hasManyOptions = computed(() => this.options().length > MANY_OPTIONS);
  readonly isNumeric = computed(() => [NUMBER, QUANTITY, PERCENTAGE].includes(this.question().type_id));

  private readonly entry = computed(() => this.editor.answers().get(this.question().id!) ?? null);
  readonly text = computed(() => {
    const entry = this.entry();
    if (isNoNumber(entry)) return entry.typed;
    // Nothing counts as an object too.
    return typeof entry === 'object' ? '' : entry;
  });
  readonly ticked = computed(() => (this.entry() as Ticks | null)?.ticked ?? {});
  readonly product = computed(() => (this.entry() as ChosenProduct | null)?.product?.name);
  readonly pictures = computed(() => (this.entry() as Pictures | null)?.attachments ?? []);
  readonly amount = computed(() => {
    const amount = (this.entry() as Money | null)?.amount;
    return isNoNumber(amount) ? amount.typed : amount;
  });
  readonly isWrong = computed(() => isWrong(this.entry()));
  readonly currency = computed(() => (this.entry() as Money | null)?.currency || this.editor.userCurrency());

  protected readonly editor = inject(SurveyEditor);
  private readonly overlays = inject(Overlays);
  private readonly utility = inject(UtilityService);

  setText(text: string | null | undefined): void {
    this.editor.change(this.question().id!, text || null);
  }

  /** Takes out what is no part of a number, also from the field itself. */
  setNumber(event: Event): void {
    this.editor.change(this.question().id!, numberEntry(cleaned(event, /[^\d.,-]/g)) || null);
  }

  setAmount(event: Event): void {
    this.change({ currency: this.currency(), amount: numberEntry(cleaned(event, /[^\d.,]/g)) });
  }

  clear(): void {
    if (this.question().type_id === SurveyQuestionType.CURRENCY) {
      this.change({ currency: this.editor.userCurrency(), amount: '' });
    } else {
      this.setText(null);
    }
  }

  tick(key: string, isTicked: boolean): void {
    this.change({ ticked: { ...this.ticked(), [key]: isTicked } });
  }

  async chooseCurrency(): Promise<void> {
    const currency = await this.choose(this.editor.currencies());
    if (currency) this.change({ ...(this.entry() as Money | null), currency });
  }

  async chooseOption(): Promise<void> {
    const key = await this.choose(this.options().map(([option]) => option));
    if (key) this.setText(key);
  }

  async chooseProduct(): Promise<void> {
    const { pricelist_id } = this.question();
    const product = await pickRecord<Product>(this.overlays, {
      service: ProductService,
      title: 'products.label',
      loadingText: 'products.messages.loadingMore',
      text: 'name',
      query: allOf(live(), ...(pricelist_id ? [is('pricelist_id', pricelist_id)] : [])),
    });
    if (product) this.change({ product });
  }

  async deletePicture(picture: Attachment): Promise<void> {
    if (await this.utility.confirm('surveys.message.dialog.deleteSurveyAnswerAttachment', null, true)) {
      await this.editor.removePicture(this.question().id!, picture);
    }
  }

  private change(entry: Money | Ticks | ChosenProduct): void {
    this.editor.change(this.question().id!, entry);
  }

  private choose(answers: string[]): Promise<string | undefined> {
    return this.overlays.open(SingleChoiceModal, { question: this.question().question, answers });
  }
}

function cleaned(event: Event, others: RegExp): string {
  const field = event.target as HTMLIonInputElement;
  const typed = String(field.value ?? '');
  const text = typed.replace(others, '');
  if (text !== typed) field.value = text;
  return text;
}
