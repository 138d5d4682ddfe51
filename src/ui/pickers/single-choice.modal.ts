import { Component, input } from '@angular/core';
import { MemoryList } from '../list/memory-list';
import { reply } from '../overlay/reply';
import { PickerComponent } from './picker.component';

/** Picks one of some texts. */
@Component({
  selector: 'single-choice-modal',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="list"
      [title]="question()"
      rowText="text"
      (picked)="reply.answer($event.text)"
      (closed)="reply.close()"
    />
  `,
})
export class SingleChoiceModal {
  readonly reply = reply<string>();
  readonly question = input.required<string>();
  readonly answers = input.required<string[]>();
  readonly list = new MemoryList(
    () => this.answers().map(text => ({ text })),
    ({ text }) => text,
  );

  ionViewWillEnter(): void {
    void this.list.reload();
  }
}
