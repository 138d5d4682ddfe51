/*
 * Keeps the answers of one survey in signals for the screen and writes them to the local database,
 * while their uploads are held back. After load has filled the signals, change puts an encoded
 * entry into a map of unsaved answers, and a single write loop empties that map. The response is
 * stored in the same step as the first answer, so both exist together. save, leave and complete
 * wait for the loop before they let the uploads go. Pictures take another path, on which the list
 * of names is stored after the picture rows.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { parseJson } from '../../core/json';
import { LoggerService } from '../../core/logger.service';
import { oneAtATime } from '../../core/one-at-a-time';
import { sharedUuid } from '../../core/shared-uuid';
import { Translator } from '../../core/translator';
import { type Survey, type SurveyQuestion, SurveyQuestionType, SurveyResponse } from '../../data/entities/surveys';
import { type Attachment, AttachmentType } from '../../data/entities/tasks';
import { toEntity } from '../../data/entity-copy';
import { noteNothingEdited } from '../../data/local-edits';
import { allOf, among, live } from '../../data/sql/rules';
import { PictureIntake } from '../../services/attachments/picture-intake.service';
import { SurveyAnswerAttachmentService } from '../../services/attachments/survey-answer-attachment.service';
import { ModelClassName } from '../../services/common/model-classes';
import { PictureService } from '../../services/device/picture.service';
import { ProductService } from '../../services/products/product.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { filesElsewhere } from '../../services/surveys/answer-files';
import { SurveyAnswerService } from '../../services/surveys/survey-answer.service';
import { SurveyQuestionService } from '../../services/surveys/survey-question.service';
import { SurveyResponseService } from '../../services/surveys/survey-response.service';
import { SurveyService } from '../../services/surveys/survey.service';
import { AuthService } from '../../services/users/auth.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import type { UploadStep } from '../../sync/job-queue/upload-step';
import { UtilityService } from '../../ui/feedback/utility.service';
import {
  type AnswerEntry,
  type Answers,
  decodeAnswer,
  encodeAnswer,
  isWrong,
  type Pictures,
  type StoredAnswer,
} from './answer-codec';

export interface SurveyAddress {
  surveyId: number;
  visitId: number;
  /** Without it the visit has one response to the survey, whatever campaign it was begun for. */
  campaignId?: number;
}

/**
 * Parsed from the question's question_meta. In dropdown_options the key is the stored answer and
 * the value its label.
 */
export interface QuestionMeta {
  dropdown_options?: Record<string, string>;
  quantity_unit?: string;
}

export type AskedQuestion = SurveyQuestion & { meta: QuestionMeta };

/**
 * The rows also carry the type of their question, by which readAnswers groups and decodes them.
 */
type AnswerRow = Awaited<ReturnType<SurveyAnswerService['getSurveyAnswersBySurveyResponseUuidP']>>[number] & {
  survey_question_type_id: number;
};

const SECTION = 'survey-questions-page';
/**
 * Sent along when a response is completed, so that its job synchronises the answers too.
 */
const WITH_ANSWERS = { eventParams: { options: { syncAnswers: true } } };

/**
 * The survey that is being filled in. Every change is stored on the device as it is made; the uploads follow when the
 * user saves or leaves, or at the next start should the app end before.
 */
@Injectable()
export class SurveyEditor {
  readonly survey = signal<Survey | null>(null);
  readonly questions = signal<AskedQuestion[]>([]);
  readonly answers = signal<Answers>(new Map());
  /** Stored with its first answer. */
  readonly response = signal<SurveyResponse | null>(null);
  /** Of a colleague, whose answers are only read. */
  readonly isForeign = signal(false);
  readonly currencies = signal<string[]>([]);
  readonly userCurrency = signal('');
  /** Why the survey can't be opened, a translation key. */
  readonly failure = signal('');
  /** Typed for numbers, but none: stored nowhere. */
  readonly refused = computed(() => [...this.answers()].filter(([, entry]) => isWrong(entry)));
  /**
   * False until load has set a response, so nothing can be changed before it is known whose visit
   * this is.
   */
  readonly canEdit = computed(() => !!this.response() && !this.response()!.complete && !this.isForeign());

  private readonly surveys = inject(SurveyService);
  private readonly surveyQuestions = inject(SurveyQuestionService);
  private readonly responses = inject(SurveyResponseService);
  private readonly surveyAnswers = inject(SurveyAnswerService);
  private readonly files = inject(SurveyAnswerAttachmentService);
  private readonly products = inject(ProductService);
  private readonly pictures = inject(PictureService);
  private readonly pictureIntake = inject(PictureIntake);
  private readonly stdLists = inject(StdListService);
  private readonly auth = inject(AuthService);
  private readonly visits = inject(VisitService);
  private readonly translator = inject(Translator);
  private readonly jobQueue = inject(JobQueueService);
  private readonly utility = inject(UtilityService);
  private readonly logger = inject(LoggerService);

  /** Changed by the user since the page was opened. */
  private readonly touched = new Set<number>();
  /**
   * Encoded, with the latest value per question. An entry goes away once it has been written, so
   * whatever is left after a write has failed to be stored.
   */
  private readonly unsaved = new Map<number, Partial<StoredAnswer>>();
  /** The question that the user is at, and the last answers that were right when he came to a question. */
  private edited?: number;
  private readonly before = new Map<number, AnswerEntry>();
  /**
   * Takes the uploads of the answers until send lets them go; the response's own is released
   * earlier.
   */
  private readonly uploads = this.jobQueue.holdUploads();
  /**
   * The write loop that is running, shared by all who wait for it; undefined while there is none.
   */
  private writing?: Promise<void>;

  readonly load = oneAtATime(async ({ surveyId, visitId, campaignId }: SurveyAddress) => {
    this.failure.set('');
    try {
      const survey = await this.surveys.getSurveyByIdP(surveyId);
      if (!survey) {
        void this.logger.error({ section: SECTION, survey_id: surveyId }, 'The survey is not on the device.');
        return this.failure.set('surveyQuestions.notOnDevice');
      }
      this.survey.set(survey);
      const questions = await this.surveyQuestions.findSurveyQuestions(surveyId);
      // Set before the answers are read, because readAnswers drops rows whose question isn't in
      // this list.
      this.questions.set(
        questions.map(question =>
          Object.assign(question, { meta: parseJson<QuestionMeta>(question.question_meta, {}) }),
        ),
      );
      // Has to precede the answers as well: they are decoded with the user's currency.
      await this.loadCurrencies();
      const response = await this.findResponse({ surveyId, visitId, campaignId });
      const stored = await this.readAnswers(response);
      this.isForeign.set(await this.isOfColleague(visitId));
      // Loading can happen again while the user is at work. What he changed himself is kept and
      // wins over the stored rows, as later pairs replace earlier ones in the new map.
      const own = [...this.answers()].filter(([id]) => this.touched.has(id));
      this.answers.set(new Map([...stored, ...own]));
      // Comes last, since on a first load this is what makes the survey editable.
      this.response.set(response);
    } catch (error) {
      this.failure.set('surveyQuestions.loadError');
      const details = { section: SECTION, error, error_object_stringified: String(error) };
      void this.logger.error(details, 'Could not load survey page.');
    }
  });

  /** Shows and stores an answer. */
  change(questionId: number, entry: AnswerEntry): void {
    if (!this.canEdit()) return;
    const shown = this.answers().get(questionId) ?? null;
    // Noted once on arrival at a question, not with every key. With 12,5 in the field, typing
    // "1.", "1.23" and "1.234" leaves 12,5 as the value to return to.
    if (this.edited !== questionId && !isWrong(shown)) this.before.set(questionId, shown);
    this.edited = questionId;
    this.show(questionId, entry);
    // A refused entry is shown but never queued for writing. If the entry before it was valid,
    // that one may already be stored and has to be taken back.
    if (!isWrong(entry)) this.unsaved.set(questionId, encodeAnswer(entry, this.userCurrency()));
    else if (!isWrong(shown)) this.bringBack(questionId, shown);
    void this.write();
  }

  /** What it holds by now is an answer, not something typed on the way to another. */
  leaveQuestion(): void {
    this.edited = undefined;
  }

  /** What was typed on the way to a refused number is no answer either. */
  private bringBack(questionId: number, typed: AnswerEntry): void {
    const before = this.before.get(questionId) ?? null;
    // The valid entry just left is the one from the start, so what is stored or waiting is already
    // right.
    if (Object.is(typed, before)) return;
    // The null empties the answer unless the encoded earlier entry brings a value of its own.
    this.unsaved.set(questionId, { answer: null, ...encodeAnswer(before, this.userCurrency()) });
  }

  /** Pictures stay: they are deleted one by one. */
  clear(): void {
    const kept = new Set(
      this.questions()
        .filter(isAboutPictures)
        .map(({ id }) => id),
    );
    // change puts a new map into the signal each time, so this loop keeps running over the keys of
    // the old one. Questions without an entry are not visited and get no row.
    for (const id of this.answers().keys()) if (!kept.has(id)) this.change(id, null);
  }

  /** False when something could not be stored; the user has been told by then. */
  async save(): Promise<boolean> {
    if (!(await this.send())) return false;
    // Refused numbers don't make saving fail: the other answers are stored and sent by now, and
    // the toast tells of the rest.
    if (this.refused().length) this.utility.presentI18nToast('common.noNumber', 'warning');
    else this.utility.presentI18nToast('surveys.message.info.savedSucceed', 'success');
    return true;
  }

  /** The user has been asked about what was refused. */
  async leave(): Promise<void> {
    // Without held uploads or unsaved answers there is nothing to tell the user, so a second leave
    // stays silent.
    if (!this.canEdit() || (this.uploads.isEmpty && !this.unsaved.size)) return;
    if (await this.send()) this.utility.presentI18nToast('surveys.message.info.savedSucceed', 'success');
  }

  private async send(): Promise<boolean> {
    this.leaveQuestion();
    await this.write();
    // The loop ends early on an error and keeps its entries. Anything left here means that storing
    // failed, and the uploads stay held.
    if (this.unsaved.size) return false;
    await this.uploads.send();
    return true;
  }

  async complete(campaignId = 0): Promise<boolean> {
    const response = this.response();
    // Answers are stored and released before the response is marked complete; a failure leaves it
    // open.
    if (!response || !(await this.save())) return false;
    // Only a response without a campaign takes the given one. Campaign 4 stays 4, and a stored 0
    // stays 0 too.
    const changes = { complete: 1, campaign_id: response.campaign_id ?? campaignId };
    const completed = await this.jobQueue.together(async step => {
      // A survey may be completed without a single answer, and then the response has no row yet
      // that could be updated.
      await this.begin(step);
      return step.update(this.responses, response.uuid, changes, WITH_ANSWERS);
    });
    // From here on canEdit is false and later changes are ignored.
    this.response.set(completed);
    return true;
  }

  addPictures(questionId: number): Promise<void> {
    return this.pictures.addPictures(uris => this.storePictures(questionId, uris));
  }

  async removePicture(questionId: number, picture: Attachment): Promise<void> {
    // Read before the picture is removed. Otherwise its name would match no row on the device,
    // count as a picture from elsewhere and stay in the answer.
    const here = await this.surveyAnswers.findFiles([picture.related_model_uuid!]);
    await this.jobQueue.remove(this.files, picture);
    const left = this.picturesOf(questionId).filter(({ uuid }) => uuid !== picture.uuid);
    await this.storePictureList(questionId, left, here);
    this.utility.presentI18nToast('surveys.message.info.surveyAnswerAttachmentDeletedSucceed', 'success');
  }

  private async storePictures(questionId: number, uris: string[]): Promise<void> {
    try {
      // Called without values, just to have an answer row whose uuid the pictures can point to.
      const relatedModelUuid = await this.storeAnswer(questionId);
      const values = { type_id: AttachmentType.OTHER, meta: '[]', survey_uuid: this.survey()!.uuid };
      const added = await this.pictureIntake.add(this.files, relatedModelUuid, uris, () => values);
      // With no picture taken in, the list stays as it is.
      if (!added.length) return;
      // Read again after the intake, so that the new pictures count as being on this device.
      const here = await this.surveyAnswers.findFiles([relatedModelUuid]);
      await this.storePictureList(questionId, [...this.picturesOf(questionId), ...added], here);
    } catch (error) {
      await this.utility.handleError(error, SECTION);
    }
  }

  /** Its upload follows those of the pictures, whose names on the server it tells. */
  private async storePictureList(questionId: number, attachments: Attachment[], here: Attachment[]) {
    // The screen shows no entry once no picture is left here, even if the stored list still names
    // pictures from elsewhere.
    this.show(questionId, attachments.length ? { attachments } : null);
    const stored = await this.surveyAnswers.findOneLocalP(this.pairOf(questionId));
    // With '["far"]' stored and one new picture on the device, "far" is kept in front and the new
    // uuid follows. After that picture is deleted, '["far"]' remains.
    const elsewhere = filesElsewhere(stored?.answer ?? null, here);
    const answer = JSON.stringify([...elsewhere, ...attachments.map(({ uuid }) => uuid)]);
    // The answer is stored first, as send receives its uuid as an argument. Its upload therefore
    // comes after those that the intake has queued for the pictures.
    await this.uploads.send({}, [await this.storeAnswer(questionId, { answer })]);
  }

  private picturesOf(questionId: number): Attachment[] {
    return (this.answers().get(questionId) as Pictures | null | undefined)?.attachments ?? [];
  }

  private show(questionId: number, entry: AnswerEntry): void {
    this.touched.add(questionId);
    // A new map each time, because a signal passes on a change only when it gets a different
    // object.
    this.answers.update(answers => new Map(answers).set(questionId, entry));
  }

  /** One write at a time; what is typed meanwhile is written next, and only as it is by then. */
  private write(): Promise<void> {
    // The loop must not start with nothing to do: it would end before its promise is assigned, and
    // writing would then stay set and block every later write.
    if (this.unsaved.size) this.writing ??= this.writeUnsaved();
    return this.writing ?? Promise.resolve();
  }

  private async writeUnsaved(): Promise<void> {
    try {
      while (this.unsaved.size) {
        // Takes the entry that has waited longest, as a map keeps the order in which its keys were
        // added.
        const [[questionId, answer]] = this.unsaved;
        await this.storeAnswer(questionId, answer);
        // Compares the object, not the text. If "Anna" was typed while "An" was being stored, the
        // map holds another object by now, which stays for the next round.
        if (this.unsaved.get(questionId) === answer) this.unsaved.delete(questionId);
      }
    } catch (error) {
      // Ends the loop with the entry still unsaved; the next change or save tries it again.
      void this.utility.handleError(error, SECTION);
    } finally {
      this.writing = undefined;
    }
  }

  /** The answer's upload waits for the end of the work on it. */
  private async storeAnswer(survey_question_id: number, values: Partial<StoredAnswer> = {}): Promise<string> {
    const pair = this.pairOf(survey_question_id);
    const stored = await this.surveyAnswers.findOneLocalP(pair);
    // A new uuid is derived from the response and the question, so two devices that answer the
    // same question arrive at the same row.
    const uuid = stored?.uuid ?? (await sharedUuid(pair.survey_response_uuid, survey_question_id));
    const answer = { ...pair, uuid, ...values };
    // Response and answer are stored in one step, the response first because the answer refers to
    // it.
    await this.uploads.together(async step => {
      await this.begin(step);
      await step.create(this.surveyAnswers, answer);
    });
    // Pictures and answers need it on the server.
    this.uploads.release(this.response()!.uuid);
    return uuid;
  }

  /**
   * Stores the response and queues its upload the first time something needs it. Later calls find
   * the row and do nothing, so any step may call this first.
   */
  private async begin(step: UploadStep): Promise<void> {
    const response = this.response()!;
    if (await this.responses.findOneLocalP({ uuid: response.uuid, deleted_at: null })) return;
    await step.join(this.responses).upsertLocalP(response, noteNothingEdited);
    await step.upload(response);
  }

  private pairOf(survey_question_id: number) {
    return { survey_response_uuid: this.response()!.uuid, survey_question_id };
  }

  private async loadCurrencies(): Promise<void> {
    const items = await this.stdLists.findLocalStdListP('SelectionCurrencies');
    const user = await this.auth.getAuthenticatedUserP();
    const own = await this.stdLists.findStdListByIdP(user?.currency_id);
    // The set drops keys that occur more than once, so no currency is offered twice.
    const keys = new Set(items.map(({ i18n_key }) => i18n_key!));
    this.currencies.set(await Promise.all([...keys].map(key => this.translator.translate(key))));
    // Without one of his own the user chooses it with each amount.
    this.userCurrency.set(own ? await this.translator.translate(own.i18n_key!) : '');
  }

  private async findResponse({ surveyId, visitId, campaignId }: SurveyAddress): Promise<SurveyResponse> {
    const about = { survey_id: surveyId, respondable_id: visitId };
    // Undefined leaves the campaign out of the search, whereas 0 looks for a response with
    // campaign 0.
    const ofCampaign = campaignId === undefined ? {} : { campaign_id: campaignId };
    const stored = await this.responses.findOneLocalP({ ...about, ...ofCampaign, deleted_at: null });
    const fresh = { ...about, campaign_id: campaignId ?? 0, respondable_type: ModelClassName.VISIT, complete: 0 };
    if (stored) return stored;
    // Another device of the user may begin the same one.
    const uuid = await sharedUuid('survey', surveyId, visitId, fresh.campaign_id);
    // Exists in memory only. Looking at a survey without answering leaves no row; begin stores it
    // later.
    return toEntity(SurveyResponse, { uuid, deleted_at: null, ...fresh });
  }

  private async isOfColleague(visitId: number): Promise<boolean> {
    const visit = await this.visits.findOneLocalP({ id: visitId });
    // A visit without an owner, or one that isn't on the device, counts as the user's own.
    return !!visit?.owner_id && visit.owner_id !== (await this.auth.getAuthenticatedUserP())?.id;
  }

  private async readAnswers({ uuid }: SurveyResponse): Promise<[number, AnswerEntry][]> {
    const answers = (await this.surveyAnswers.getSurveyAnswersBySurveyResponseUuidP(uuid)) as AnswerRow[];
    const asked = new Set(this.questions().map(({ id }) => id));
    // Answers to questions that are no longer asked stay in the database but are neither shown nor
    // counted.
    const rows = answers.filter(({ survey_question_id }) => asked.has(survey_question_id));
    const ofType = (type: SurveyQuestionType) => rows.filter(row => row.survey_question_type_id === type);
    // Product answers hold the id as text, so "812" becomes 812 for the search.
    const productIds = ofType(SurveyQuestionType.SINGLE_CHOICE_PRODUCT_DROPDOWN).map(({ answer }) => Number(answer));
    const answerUuids = ofType(SurveyQuestionType.ATTACHMENT).map(row => row.uuid);
    // Products and files are fetched once for all rows and then matched to each, the pictures in
    // the order in which they were created.
    const [products, files] = await Promise.all([
      this.products.findLocalWhereP(allOf(among('id', productIds))),
      this.files.findLocalWhereP({
        ...allOf(live(), among('related_model_uuid', answerUuids)),
        orderBy: { sort: 'created_at' },
      }),
    ]);
    return rows.flatMap(row => {
      const entry = decodeAnswer(row.survey_question_type_id, row, {
        userCurrency: this.userCurrency(),
        product: products.find(({ id }) => id === Number(row.answer)),
        attachments: files.filter(({ related_model_uuid }) => related_model_uuid === row.uuid),
      });
      // Undefined from the decoder leaves the row out, while null stays as an entry without an
      // answer.
      return entry === undefined ? [] : [[row.survey_question_id!, entry]];
    });
  }
}

const isAboutPictures = ({ type_id }: SurveyQuestion) => type_id === SurveyQuestionType.ATTACHMENT;
