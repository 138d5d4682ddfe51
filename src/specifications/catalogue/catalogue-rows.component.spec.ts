import { Component, inject } from '@angular/core';
import { PreTreatment } from '../../data/entities/catalog';
import { UserPreTreatment } from '../../data/entities/projects';
import { PreTreatmentService } from '../../services/specifications/catalog/pre-treatment.service';
import { UserPreTreatmentService } from '../../services/specifications/favourites/user-pre-treatment.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { CatalogueList } from './catalogue-list';
import { CatalogueRowsComponent } from './catalogue-rows.component';
import { CatalogueSearchComponent } from './catalogue-search.component';

@Component({
  imports: [CatalogueRowsComponent, CatalogueSearchComponent],
  template: `
    <app-catalogue-search [list]="list" />
    <app-catalogue-rows [list]="list" [emptyTexts]="emptyTexts" (picked)="picked.push($event.name!)" />
  `,
})
class WashesPage {
  readonly emptyTexts = { none: 'None at all', noMatch: 'None found', noFavourite: 'None loved' };
  readonly picked: string[] = [];
  private readonly preTreatments = inject(PreTreatmentService);
  readonly list = new CatalogueList(() => this.preTreatments.findLocalP(), inject(UserPreTreatmentService));
  ionViewWillEnter = () => this.list.reload();
}

const wash = (id: number, name: string) => ({ uuid: `p${id}`, id, code: `P${id}`, name });
const names = (screen: { texts(selector: string): string[] }) => screen.texts('h3');

test('favourites are marked without picking, and narrow the list with the search', async () => {
  const rows = [
    rowsOf(PreTreatment, wash(1, 'Wash'), wash(2, 'Sand')),
    rowsOf(UserPreTreatment, mark('u1', 7, 1), mark('u2', 7, 1)),
  ];
  const screen = await openScreen(WashesPage, { edition: 'crm', rows });
  await screen.tap('Only favorites');
  expect(names(screen)).toEqual(['Wash']);
  await screen.tap('Favorite');
  expect(screen.text()).toContain('None loved');
  expect((await screen.jobs()).map(({ eventParams }) => eventParams?.['uuid'])).toEqual(['u1', 'u2']);
  await screen.tap('Only favorites');
  await screen.fill('Search..', 'p2');
  expect(names(screen)).toEqual(['Sand']);
  await screen.tap('Favorite');
  expect(screen.page.picked).toEqual([]);
  await screen.tap('Sand');
  expect(screen.page.picked).toEqual(['Sand']);
  expect(await screen.read(UserPreTreatment)).toMatchObject([{ user_id: 7, pre_treatment_id: 2 }]);
  expect((await screen.jobs()).map(({ eventParams }) => eventParams?.['table'])).toContain('user_pre_treatment');
});

function mark(uuid: string, user_id: number, pre_treatment_id: number) {
  return { uuid, user_id, pre_treatment_id };
}
