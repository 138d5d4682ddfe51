import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import { PreTreatment } from '../../../data/entities/catalog';
import { LocalModelService } from '../../../data/local-model.service';
import { allOf, among, is, live } from '../../../data/sql/rules';

@Injectable({ providedIn: 'root' })
export class PreTreatmentService extends LocalModelService<PreTreatment> {
  readonly modelType = PreTreatment;
  readonly tableAlias = 'pre_treatment';

  /** Those of the given ones that are still offered. */
  getPreTreatments(ids: (number | null)[]): Observable<PreTreatment[]> {
    return streamOf(this.findLocalWhereP(allOf(live(), is('active', 1), among('id', ids))));
  }
}
