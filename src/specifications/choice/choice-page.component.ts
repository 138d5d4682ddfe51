import { Component, computed, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { TabBarComponent } from '../../ui/header/tab-bar.component';
import type { SpecificationBasePage } from '../tabs/specification-base.page';

type Side = 'available' | 'selected';

/**
 * What can be chosen for a specification beside what is chosen; phones show one of both at a time. Both are elements
 * inside, marked `available` and `selected`. Texts are translation keys.
 */
@Component({
  selector: 'app-choice-page',
  imports: [CardComponent, RecordPageComponent, TabBarComponent, TranslatePipe],
  template: `
    <app-record-page
      [title]="title()"
      backHref="/specifications/specifications"
      backText="specifications.label"
      [page]="page()"
    >
      <app-tab-bar [tabs]="tabs()" [(value)]="side" />
      @if (page().specification()) {
        <div class="sides" [class]="side()">
          <app-card [title]="availableText() | translate"><ng-content select="[available]" /></app-card>
          <app-card [title]="(selectedText() | translate) + ' (' + count() + ')'">
            <ng-content select="[selected]" />
          </app-card>
        </div>
      }
    </app-record-page>
  `,
  styleUrl: './choice-page.component.css',
})
export class ChoicePageComponent {
  readonly page = input.required<SpecificationBasePage>();
  readonly title = input.required<string>();
  readonly availableText = input.required<string>();
  readonly selectedText = input.required<string>();
  /** How many are chosen. */
  readonly count = input.required<number>();

  readonly side = signal<Side>('available');
  readonly tabs = computed(() => [
    { value: 'available' as Side, text: this.availableText() },
    { value: 'selected' as Side, text: this.selectedText(), count: this.count() },
  ]);
}
