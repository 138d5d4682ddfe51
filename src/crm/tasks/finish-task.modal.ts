import { Component, signal } from '@angular/core';
import { IonContent, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';

/** Asks for the notes with which a task ends. */
@Component({
  selector: 'page-finish-task-modal',
  imports: [FooterButtonComponent, IonContent, IonList, PopupHeaderComponent, TextFieldComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'tasks.finishTask' | translate" (closed)="reply.close()" />
    <ion-content>
      <ion-list>
        <app-text-field [label]="'tasks.form.notes' | translate" [rows]="8" [(value)]="notes" />
      </ion-list>
    </ion-content>
    <app-footer-button [text]="'tasks.finishTask' | translate" (press)="reply.answer({ notes: notes() })" />
  `,
})
export class FinishTaskModalPage {
  readonly reply = reply<{ notes: string }>(() => this.notes());
  readonly notes = signal('');
}
