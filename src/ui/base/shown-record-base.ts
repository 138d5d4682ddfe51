import { computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { BaseModel } from '../../data/base.model';
import type { LocalModelService } from '../../data/local-model.service';
import { BasePage } from './base-page';
import type { RecordSource } from './edit-page-base';
import { LatestLoad } from './latest-load';
import { givenRecord, readRecordParam } from './record-param';

/** A page that shows the record that its address brings, at once and then as it is stored. */
export abstract class ShownRecordBase<T extends BaseModel> extends BasePage {
  protected abstract readonly dataSetService: LocalModelService<T>;
  protected abstract readonly source: RecordSource;

  /** Undefined until it is read, null when there is no such record. */
  readonly record = signal<T | null | undefined>(undefined);
  readonly isMissing = computed(() => this.record() === null);

  private readonly route = inject(ActivatedRoute);
  private readonly loads = new LatestLoad();

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.load();
  }

  async load(): Promise<void> {
    const isLatest = this.loads.begin();
    const { param, joins } = this.source;
    if (!this.record()) this.record.set(givenRecord(this.route, param, this.dataSetService));
    const record = await readRecordParam(this.route, param, this.dataSetService, joins);
    if (isLatest()) this.record.set(record);
  }
}
