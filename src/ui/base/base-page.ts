import { ChangeDetectorRef, DestroyRef, ElementRef, inject, signal, type Type } from '@angular/core';
import { ModalController } from '@ionic/angular';
import { type EventSubscription } from '../../core/events';
import { LoggerService } from '../../core/logger.service';
import { SubscriberBase } from '../../core/subscriber-base';
import type { SyncInfo } from '../../background/sync-info';
import type { StandardListItem } from '../../data/entities/system';
import { SyncService } from '../../background/sync.service';
import { UtilityService } from '../feedback/utility.service';
import { Overlays } from '../overlay/overlays.service';
import type { Reply } from '../overlay/reply';
import { showMissing } from '../form/show-missing';
import { isEditable } from './is-editable';
import { keepFocus } from './kept-focus';

const NARROW_BELOW = 767;

type Picked<T> = (data: T) => void;
type Answering<T> = { reply: Reply<T> };

export abstract class BasePage extends SubscriberBase {
  protected readonly utility = inject(UtilityService);
  protected readonly logger = inject(LoggerService);
  protected readonly modalController = inject(ModalController);
  protected readonly overlays = inject(Overlays);
  protected readonly synchronisationService: { getSyncInfo(): SyncInfo } = inject(SyncService);
  /** What a tap asked for is being done. */
  readonly isBusy = signal(false);
  /** The user is changing what the page shows. */
  readonly editableMode = signal(false);
  private readonly changes = inject(ChangeDetectorRef, { optional: true });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef, { optional: true });
  private viewUpdates?: EventSubscription;

  constructor() {
    super();
    const edges = (['sync:started', 'sync:finished'] as const).map(name =>
      this.events.subscribe(name, () => this.redraw()),
    );
    inject(DestroyRef).onDestroy(() => edges.forEach(edge => edge.unsubscribe()));
    if (this.changes && this.element) keepFocus(this.element.nativeElement, this);
  }

  ionViewWillEnter(): void {
    this.subscribeToViewUpdate();
  }

  subscribeToViewUpdate(): void {
    this.viewUpdates?.unsubscribe();
    const others = this.subscribers.filter(subscriber => subscriber !== this.viewUpdates);
    this.viewUpdates = this.events.subscribe('view:update', payload => {
      if (payload?.updateView ?? true) this.updatePageContent();
    });
    this.subscribers = [...others, this.viewUpdates];
  }

  updatePageContent(): void {
    this.ionViewWillEnter();
  }

  handleError<E>(error: E, section = 'app-error', key = 'message.error.general'): Promise<E> {
    return this.utility.handleError(error, section, key);
  }

  /** Does what a tap asks for: further taps meanwhile do nothing, and a failure is told. */
  async perform(work: () => Promise<unknown>, section = 'app-error'): Promise<void> {
    if (this.isBusy()) return;
    this.isBusy.set(true);
    try {
      await this.attempt(work, section);
    } finally {
      this.isBusy.set(false);
    }
  }

  /** The same for work that nobody waits for, such as a load. */
  async attempt(work: () => Promise<unknown>, section = 'app-error'): Promise<void> {
    try {
      await work();
    } catch (error) {
      await this.tellFailure(error, section);
    }
  }

  /** Says what a form still needs, a translation key, and marks it; the message leaves the fields in sight. */
  protected tellMissing(key: string): void {
    if (this.element) showMissing(this.element.nativeElement);
    this.utility.presentI18nToast(key, 'danger', false);
  }

  /** What was typed and can't be taken over would get lost without a word: it is marked, and nothing is to be saved. */
  protected holdsFaults(): boolean {
    const isFaulty = !!this.element?.nativeElement.querySelector('[data-missing=wrong]');
    if (isFaulty) this.tellMissing('common.correctMarked');
    return isFaulty;
  }

  protected tellFailure(error: unknown, section: string): Promise<unknown> {
    return this.handleError(error, section);
  }

  /** Opens a modal that hands back a record; without a callback its fields are copied onto the target. */
  async onListItemSelect<T extends object>(
    component: Type<unknown>,
    props: Record<string, unknown> = {},
    target: object = {},
    callback: Picked<T> = data => Object.assign(target, data),
    cssClass?: string,
  ): Promise<void> {
    const data = await this.overlays.open(component as Type<Answering<T>>, props, cssClass);
    if (!data) return;
    callback(data);
    this.redraw();
  }

  onListItemStdListItemSelect(
    component: Type<unknown>,
    props: Record<string, unknown>,
    prefix: string,
    target: object,
    callback: Picked<StandardListItem> = item =>
      Object.assign(target, {
        [`${prefix}_id`]: item.id,
        [`${prefix}_uuid`]: item.uuid,
        [`${prefix}_type`]: item.type,
        [`${prefix}_value`]: item.value,
        [`${prefix}_i18n_key`]: item.i18n_key,
      }),
  ): Promise<void> {
    return this.onListItemSelect(component, props, target, callback);
  }

  /** For plain fields that changed outside of a template's events; signals need none. */
  protected redraw(): void {
    this.changes?.markForCheck();
  }

  smallWidth(): boolean {
    return window.innerWidth < NARROW_BELOW;
  }

  isEditable({ model, log = false }: { model: { uuid: string; table: string }; log?: boolean }): boolean {
    const syncInfo = this.synchronisationService.getSyncInfo();
    const editable = isEditable(model, syncInfo);
    if (log && syncInfo.is_syncing) {
      const { uuid, table } = model;
      const about = { section: 'is-editable', uuid, model_table: table, model_data: JSON.stringify(model) };
      const state = { is_editable: editable, sync_info: JSON.stringify(syncInfo) };
      void this.logger.debug({ ...about, ...state }, 'Checking if model is editable at the moment');
    }
    return editable;
  }
}
