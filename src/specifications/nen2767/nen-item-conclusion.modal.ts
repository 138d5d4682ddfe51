import { Component, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { storeAndClose } from '../texts/store-and-close';

/** What the adviser concludes from the condition of a base. */
@Component({
  selector: 'page-nen-item-conclusion',
  imports: [
    CardComponent,
    FooterButtonComponent,
    IonContent,
    PageColumnComponent,
    PopupHeaderComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'nenItems.conclusion' | translate" (closed)="reply.close()" />
    <ion-content>
      <app-page-column>
        <app-card>
          <app-text-field [rows]="10" [label]="'nenItems.conclusion' | translate" [(value)]="edited" />
        </app-card>
      </app-page-column>
    </ion-content>
    <app-footer-button [text]="'buttons.save' | translate" (press)="store()" />
  `,
})
export class NenItemConclusionPage {
  readonly reply = reply(() => this.edited());
  readonly conclusion = input<string | null>(null);
  readonly save = input.required<(conclusion: string | null) => unknown>();
  readonly edited = linkedSignal(() => this.conclusion());
  readonly store = storeAndClose(this.reply, () => this.save()(this.edited()));
}
