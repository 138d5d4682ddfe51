import { inject, Injectable } from '@angular/core';
import { Translator } from '../../core/translator';
import { UtilityService } from '../../ui/feedback/utility.service';

/** Asks "Cancel" or "Ok" before a step with the texts `header` and `message` below a key. */
@Injectable({ providedIn: 'root' })
export class ConfirmStep {
  private readonly translator = inject(Translator);
  private readonly utility = inject(UtilityService);

  async ask(prefix: string): Promise<boolean> {
    const keys = [`${prefix}.header`, `${prefix}.message`, 'common.buttons.cancel', 'common.buttons.ok'];
    const [title, message, no, yes] = await Promise.all(keys.map(key => this.translator.translate(key)));
    return this.utility.ask({ title, message, buttons: { no, yes } });
  }
}
