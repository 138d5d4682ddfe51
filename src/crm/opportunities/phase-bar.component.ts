/*
 * Shows the phases as a row of buttons and reports the one that is tapped. It changes nothing
 * itself: the parent stores the phase and passes the new id back in, which moves the mark and
 * scrolls the bar.
 */
import { afterRenderEffect, Component, computed, ElementRef, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { checkmarkCircle } from 'ionicons/icons';
import { opportunityPhases, type PhaseStep } from './opportunity-phases';

/** The way of an opportunity: phases passed, the current one and those to come. A tap enters a phase. */
@Component({
  selector: 'app-phase-bar',
  imports: [IonIcon, TranslatePipe],
  template: `
    <ol>
      @for (step of steps; track step.id; let index = $index) {
        <li [class.passed]="index < current()" [class.current]="index === current()">
          <button
            type="button"
            [disabled]="disabled()"
            [attr.aria-current]="index === current() ? 'step' : null"
            (click)="entered.emit(step)"
          >
            @if (index < current()) {
              <ion-icon [icon]="icon" aria-hidden="true" />
            }
            {{ 'accountOpportunityPhases.phases.' + step.name | translate }}
          </button>
        </li>
      }
    </ol>
  `,
  styleUrl: './phase-bar.component.css',
})
export class PhaseBarComponent {
  readonly phaseId = input<number | null>();
  readonly disabled = input(false);
  readonly entered = output<PhaseStep>();
  readonly steps = opportunityPhases;
  readonly icon = checkmarkCircle;
  /**
   * An id that is empty or unknown gives -1, so no phase counts as passed or current.
   */
  readonly current = computed(() => this.steps.findIndex(({ id }) => id === this.phaseId()));

  constructor() {
    const { nativeElement: bar } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Phones show a part of the way: the one around the current phase.
    afterRenderEffect(() => {
      // Reading current() here makes the effect run again on a new phase. At -1 there is no step,
      // and the bar stays where it is.
      const step = bar.querySelectorAll('li')[this.current()];
      const list = step?.parentElement;
      // Centres the step: one 90 wide at 400, in a list 300 wide, gives 400 - (300 - 90) / 2 =
      // 295.
      if (list) list.scrollLeft = step.offsetLeft - (list.clientWidth - step.offsetWidth) / 2;
    });
  }
}
