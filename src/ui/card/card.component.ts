/*
 * Frames projected content as a card. The head exists only while there is a title and holds the
 * slot for action buttons, so an untitled card shows none of them. Everything else goes into the
 * body, which can become a grid: columns are at least 28ch wide unless --app-field-width is set,
 * and never wider than the card itself.
 */
import { booleanAttribute, Component, input } from '@angular/core';

/**
 * A white area of a page: `<app-card [title]="'x.label' | translate">`. Buttons marked `action` stand beside the title.
 * With `fields` its rows share the width of a tablet.
 */
@Component({
  selector: 'app-card',
  template: `
    @if (title()) {
      <div class="head">
        <h2>{{ title() }}</h2>
        <ng-content select="[action]" />
      </div>
    }
    <div [class.fields]="fields()"><ng-content /></div>
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
      border-radius: var(--app-radius);
      background: #fff;
    }

    .head {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--app-space-2);
      padding: var(--app-space-3) var(--app-space-4) var(--app-space-2);
    }

    h2 {
      flex: 1 1 50%;
      max-width: 100%;
      margin: 0;
      /* Buttons take a line of their own before they break a word of the title. */
      overflow-wrap: break-word;
      font-size: var(--app-text-heading);
      font-weight: 600;
    }

    /* Fewer columns for larger type, which "ch" follows on Android, too. */
    .fields {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, var(--app-field-width, 28ch)), 1fr));
      align-items: start;
      padding-bottom: var(--app-space-1);
    }
  `,
})
export class CardComponent {
  readonly title = input<string>();
  /**
   * The bare attribute counts as true, the text "false" as false.
   */
  readonly fields = input(false, { transform: booleanAttribute });
}
