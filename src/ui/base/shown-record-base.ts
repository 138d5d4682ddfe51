import { computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { BaseModel } from '../../data/base.model';
import type { LocalModelService } from '../../data/local-model.service';
import { BasePage } from './base-page';
import { LatestLoad } from './latest-load';
import { givenRecord, readRecord, type RecordSource } from './record-param';

/**
 * A page that shows the record that its address means, with the joined columns of its source. One that the address brings
 * shows at once.
 */
export abstract class ShownRecordBase<T extends BaseModel, Shown extends T = T> extends BasePage {
  protected abstract readonly dataSetService: LocalModelService<T>;
  protected abstract readonly source: RecordSource;

  /** Undefined until it is read, null when there is no such record. */
  readonly record = signal<Shown | null | undefined>(undefined);
  readonly isMissing = computed(() => this.record() === null);

  private readonly route = inject(ActivatedRoute);
  private readonly loads = new LatestLoad();

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.load();
  }

  protected readRecord(): Promise<Shown | null> {
    return readRecord(this.route, this.source, this.dataSetService) as Promise<Shown | null>;
  }

  async load(): Promise<void> {
    const isLatest = this.loads.begin();
    const { source } = this;
    if (!this.record() && 'param' in source) {
      this.record.set(givenRecord(this.route, source.param, this.dataSetService) as Shown | null);
    }
    const record = await this.readRecord();
    if (isLatest()) this.record.set(record);
  }
}
