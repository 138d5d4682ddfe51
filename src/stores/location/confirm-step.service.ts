import { inject, Injectable } from '@angular/core';
import { Translator } from '../../core/translator';
import { UtilityService } from '../../ui/feedback/utility.service';
import { deviceLocale } from '../../ui/pipes/date-locale';

/** "350 m", "1.2 km" or "82 km". */
const shownDistance = (metres: number): string => {
  const [value, unit] = metres < 1000 ? [metres, 'meter'] : [metres / 1000, 'kilometer'];
  const maximumFractionDigits = value < 10 ? 1 : 0;
  return new Intl.NumberFormat(deviceLocale(), { style: 'unit', unit, maximumFractionDigits }).format(value);
};

/** Asks "Cancel" or "OK" before a step with the texts `header` and `message` below a key. */
@Injectable({ providedIn: 'root' })
export class ConfirmStep {
  private readonly translator = inject(Translator);
  private readonly utility = inject(UtilityService);

  /** A distance is told first, with the text `distance`. */
  async ask(prefix: string, metres: number | null = null): Promise<boolean> {
    const keys = [`${prefix}.header`, `${prefix}.message`, 'common.buttons.cancel', 'common.buttons.ok'];
    const [title, message, no, yes] = await Promise.all(keys.map(key => this.translator.translate(key)));
    const distance =
      metres === null ? '' : await this.translator.translate(`${prefix}.distance`, { value: shownDistance(metres) });
    return this.utility.ask({ title, message: `${distance} ${message}`.trim(), buttons: { no, yes } });
  }
}
