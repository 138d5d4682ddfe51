import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Translator } from '../core/translator';

@Injectable()
export class NgxTranslator extends Translator {
  private readonly translateService = inject(TranslateService);

  translate(key: string, params?: Record<string, unknown>): Promise<string> {
    return firstValueFrom(this.translateService.get(key, params));
  }
}
