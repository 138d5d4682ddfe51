import { Component, signal } from '@angular/core';
import { openScreen } from '../../testing/screen';
import { ReorderListComponent } from './reorder-list.component';

@Component({
  imports: [ReorderListComponent],
  template: `
    <app-reorder-list [rows]="rows()" (reordered)="rows.set($event)">
      <ng-template let-row>{{ row.uuid }}</ng-template>
    </app-reorder-list>
  `,
})
class Page {
  readonly rows = signal(['Roof', 'Doors', 'Windows'].map(uuid => ({ uuid })));
}

test('rows are moved by button and by drag', async () => {
  const screen = await openScreen(Page);
  const order = () => screen.page.rows().map(({ uuid }) => uuid);
  await screen.tap('Move down');
  expect(order()).toEqual(['Doors', 'Roof', 'Windows']);
  const complete = vi.fn();
  const detail = { from: 2, to: 0, complete };
  screen.element.querySelector('ion-reorder-group')!.dispatchEvent(new CustomEvent('ionReorderEnd', { detail }));
  await screen.settle();
  expect(order()).toEqual(['Windows', 'Doors', 'Roof']);
  expect(complete).toHaveBeenCalledWith(false);
});
