import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { cellsOf, type Codes, type Period, withCode } from './scheme';

const CODES = ['', 'A', 'C', 'H', 'I/M'];

/** A scheme year by year, each with the code of what is due. */
@Component({
  selector: 'app-scheme-years',
  imports: [TranslatePipe],
  template: `
    @for (cell of cells(); track $index) {
      @let code = cell.value?.trim() ?? '';
      <div>
        {{ cell.year }}
        @if (editable()) {
          <select
            [attr.aria-label]="cell.year"
            [attr.data-code]="code"
            (change)="choose($index, $any($event.target).value)"
          >
            @for (choice of choices; track choice) {
              <option [value]="choice" [selected]="choice === code">{{ choice || '–' }}</option>
            }
          </select>
        } @else {
          <b [attr.data-code]="code">{{ code || '–' }}</b>
        }
      </div>
    } @empty {
      <p>{{ 'maintenanceScheme.message.info.noMaintenanceScheme' | translate }}</p>
    }
  `,
  styleUrls: ['./scheme-years.component.css', './scheme-codes.css'],
})
export class SchemeYearsComponent {
  readonly codes = model.required<Codes | null>();
  /** The period that the codes were read for. */
  readonly read = input.required<Period>();
  readonly chosen = input.required<Period>();
  readonly editable = input(false);
  readonly cells = computed(() => {
    const codes = this.codes();
    return codes ? cellsOf(codes, this.read(), this.chosen()) : [];
  });
  readonly choices = CODES;

  choose(at: number, code: string): void {
    this.codes.update(codes => codes && withCode(codes, this.read(), at, code));
  }
}
