import { Component, input, model } from '@angular/core';
import { isBeingEdited } from '../form/form-mode.directive';
import { ShownValueComponent } from '../form/shown-value.component';
import { RichTextComponent } from './rich-text.component';
import { RichTextEditorComponent } from './rich-text-editor.component';

/** A text with paragraphs and lists: `<app-rich-text-field [label]="'x.text' | translate" [(value)]="section.description" />`. */
@Component({
  selector: 'app-rich-text-field',
  host: { '[style.grid-column]': "'1 / -1'" },
  imports: [RichTextComponent, RichTextEditorComponent, ShownValueComponent],
  template: `
    @if (isEdited()) {
      @defer (on viewport) {
        <app-rich-text-editor [label]="label()" [(value)]="value" />
      } @placeholder {
        <div class="to-come"></div>
      }
    } @else {
      <app-shown-value [label]="label()"><app-rich-text [html]="value()" /></app-shown-value>
    }
  `,
  styles: `
    /* As high as the editor, so that of many only those in sight are made. */
    .to-come {
      height: 390px;
    }
  `,
})
export class RichTextFieldComponent {
  readonly label = input.required<string>();
  readonly value = model<string | null>();
  readonly isEdited = isBeingEdited();
}
