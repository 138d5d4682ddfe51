import { Component, computed, input } from '@angular/core';
import { withoutStyles } from './shown-html';

/** HTML written by users or sent by a server, to read: `<app-rich-text [html]="section.description" />`. */
@Component({
  selector: 'app-rich-text',
  // Angular sanitises what is bound to innerHTML.
  template: '<div [innerHTML]="shown()"></div>',
  styleUrl: './rich-text.component.css',
})
export class RichTextComponent {
  readonly html = input.required<string | null | undefined>();
  readonly shown = computed(() => withoutStyles(this.html()));
}
