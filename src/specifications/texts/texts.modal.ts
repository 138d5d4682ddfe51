import { Component, computed, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { RichTextFieldComponent } from '../../ui/rich-text/rich-text-field.component';
import { RichTextComponent } from '../../ui/rich-text/rich-text.component';
import { storeAndClose } from './store-and-close';

export interface NamedText {
  code?: string | null;
  name: string | null;
  description: string | null;
}

/**
 * Names with their texts, such as a building's own copy of a section: to edit where `save` is given, else to read. It
 * closes once `save` has stored them; should that fail, what was typed stays.
 */
@Component({
  selector: 'texts-modal',
  imports: [
    CardComponent,
    FooterButtonComponent,
    FormModeDirective,
    IonContent,
    PageColumnComponent,
    PopupHeaderComponent,
    RichTextComponent,
    RichTextFieldComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="title() | translate" (closed)="reply.close()" />
    <ion-content [formMode]="!!save()">
      <app-page-column>
        @for (text of edited(); track text) {
          <app-card [title]="headingOf(texts()[$index])">
            @if (save()) {
              <app-text-field [label]="'common.name' | translate" [(value)]="text.name" />
              <app-rich-text-field [label]="'common.description' | translate" [(value)]="text.description" />
            } @else {
              <app-rich-text class="shown" [html]="text.description || ('common.na' | translate)" />
            }
          </app-card>
        }
      </app-page-column>
    </ion-content>
    @if (save()) {
      <app-footer-button [text]="'buttons.save' | translate" (press)="store()" />
    }
  `,
  styles: `
    .shown {
      display: block;
      padding: 0 var(--app-space-4) var(--app-space-4);
    }
  `,
})
export class TextsModal {
  readonly reply = reply(() => this.edited());
  /** Translation key. */
  readonly title = input.required<string>();
  readonly texts = input.required<NamedText[]>();
  readonly save = input<(texts: NamedText[]) => unknown>();
  readonly edited = computed(() => this.texts().map(text => ({ ...text })));
  readonly store = storeAndClose(this.reply, () => this.save()!(this.edited()));

  headingOf({ code, name }: NamedText): string {
    return [code, name].filter(Boolean).join(' - ');
  }
}
