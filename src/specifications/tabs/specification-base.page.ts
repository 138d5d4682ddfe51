import { computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { isNetworkFailure } from '../../core/failure';
import { specificationJoins, type ShownSpecification } from '../../services/specifications/specification-joins';
import { SpecificationService } from '../../services/specifications/specification.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';

interface ActionTarget {
  id: number | null;
  uuid: string;
  name: string | null;
}

/**
 * A page of one specification. It reads the specification each time it is entered; a page adds its own data:
 * `override async initialise() { await super.initialise(); … }`. News from a sync change nothing that shows.
 */
export abstract class SpecificationBasePage extends BasePage {
  /** Undefined until it is read, null when it is not on the device. */
  readonly specification = signal<ShownSpecification | null | undefined>(undefined);
  readonly isMissing = computed(() => this.specification() === null);

  protected readonly activatedRoute = inject(ActivatedRoute);
  protected readonly specificationService = inject(SpecificationService);
  private readonly loads = new LatestLoad();

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers = [
      this.events.subscribe('database:opened', () => this.initialise()),
      this.events.subscribe('view:update', () => this.followId()),
    ];
    void this.initialise();
  }

  async initialise(): Promise<void> {
    const isLatest = this.loads.begin();
    const uuid = this.activatedRoute.snapshot.paramMap.get('uuid')!;
    const read = () => this.specificationService.findOneLocalP({ uuid }, specificationJoins);
    // One that was completed leaves the device with the next sync, while its pages are still open.
    const specification =
      (await read()) ?? ((await this.specificationService.findOrFetch(uuid).catch(() => null)) && (await read()));
    if (isLatest()) this.specification.set(specification as ShownSpecification | null);
  }

  /** The server gives another id to one that it makes anew, and what is added here names it by that. */
  private async followId(): Promise<void> {
    const shown = this.specification();
    const stored = shown && (await this.specificationService.findOneLocalP({ uuid: shown.uuid }));
    if (stored) shown.id = stored.id;
  }

  /** What a sync has taken away can be written to only with the server's help. */
  protected override tellFailure(error: unknown, section: string): Promise<unknown> {
    if (!isNetworkFailure(error)) return super.tellFailure(error, section);
    this.utility.presentI18nToast('specifications.message.info.needsConnection', 'warning');
    return Promise.resolve();
  }

  protected logAction(action: string, message: string, target: string, of: ActionTarget): void {
    const about = { section: 'flow', object: 'specification', object_id: this.specification()?.id, action };
    const details = { ...about, target, target_id: of.id ?? of.uuid, target_name: of.name };
    void this.logger.info(details, message);
  }
}
