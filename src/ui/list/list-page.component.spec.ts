import { Component } from '@angular/core';
import { SyncService } from '../../background/sync.service';
import { openScreen } from '../../testing/screen';
import { ListFilters } from './list-filters';
import { ListPageComponent } from './list-page.component';
import { MemoryList } from './memory-list';

interface Town {
  name: string;
  country: string;
}

const towns = Array.from({ length: 25 }, (_, index) => ({
  name: `Đà Nẵng ${index}`,
  country: index < 3 ? 'VN' : 'NL',
}));

@Component({
  imports: [ListPageComponent],
  template: `
    <app-list-page [list]="list" title="accounts.label" [filters]="filters">
      <ng-template let-town>{{ town.name }}</ng-template>
    </app-list-page>
  `,
})
class TownsPage {
  answer: Partial<{ country: string }> | null = null;
  readonly filters = new ListFilters({ country: '' }, async () => this.answer);
  readonly list = new MemoryList<Town>(
    () => towns.filter(({ country }) => country.includes(this.filters.values().country)),
    ({ name }) => name,
  );

  ionViewWillEnter(): void {
    void this.list.reload();
  }
}

test('nothing found is no news before the first sync has ended', async () => {
  const screen = await openScreen(TownsPage);
  await screen.fill('Search..', 'nowhere');
  expect(screen.text()).toContain('Nothing');
  await screen.get(SyncService).removeLatestSyncDate();
  await screen.page.list.reload();
  await screen.settle();
  expect(screen.text()).toContain('Not all of your data is here yet');
});

test('rows in memory are paged, searched and filtered like those of a table', async () => {
  const screen = await openScreen(TownsPage);
  const state = () => [
    screen.texts('ion-item').length,
    /\((\d+)\)/.exec(screen.text('h2'))?.[1],
    screen.text('.search'),
  ];
  expect(state()).toEqual([20, '25', 'Filters (0)']);
  await screen.scrollToEnd();
  expect(state()[0]).toBe(25);
  await screen.fill('Search..', 'đà nẵng 1');
  expect(state()[0]).toBe(11);
  const answers: [typeof screen.page.answer, number, string][] = [
    [{ country: 'VN' }, 1, 'Filters (1)'],
    [null, 1, 'Filters (1)'],
    [{}, 11, 'Filters (0)'],
  ];
  for (const [answer, rows, button] of answers) {
    screen.page.answer = answer;
    await screen.tap('Filters');
    expect([state()[0], state()[2]]).toEqual([rows, button]);
  }
});
