import { BuildingPart, Nen2767ScoreItem } from '../../data/entities/catalog';
import {
  Specification,
  SpecificationBuildingPart,
  SpecificationNen2767Score,
  SpecificationNenScoreCard,
} from '../../data/entities/projects';
import { StandardListItem } from '../../data/entities/system';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { SpecificationNenScoreCardService } from '../../services/specifications/specification-nen-score-card.service';
import { SpecificationService } from '../../services/specifications/specification.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { NenItemConclusionPage } from './nen-item-conclusion.modal';
import { NenItemDetailPage } from './nen-item-detail.page';
import { NEN2767Page } from './nen2767.page';

const [MINOR, MAJOR] = [2400001, 2400002];
const defect = (id: number, classification_id: number, description: string) => ({
  ...{ uuid: `d${id}`, id, base_id: 50, classification_id, description, weight: 10 - id },
});

const options = {
  edition: 'crm',
  params: { uuid: 'building', nenItemUuid: 'frames' },
  rows: [
    rowsOf(Specification, { uuid: 'building', id: 4, project_id: 1 }),
    rowsOf(SpecificationNen2767Score, { uuid: 'frames', specification_id: 4, base_id: 50, serious: 3, major: 5 }),
    rowsOf(StandardListItem, { uuid: 'b50', id: 50, type: 'SelectionBuildingPartBase', value: 'Window frames' }),
    rowsOf(Nen2767ScoreItem, defect(1, MINOR, 'Dirt'), defect(2, MINOR, 'Chalking'), defect(3, MAJOR, 'Rot')),
  ],
} as const;

const openPage = <T>(page: new () => T) => openScreen(page, { ...options, rows: [...options.rows] });

test('the conditions of each base are shown; its conclusion goes up without its cards', async () => {
  const screen = await openPage(NEN2767Page);
  expect(screen.text('app-card')).toBe('Window frames Minor 0 Serious 3 Major 5 Conclusion –');
  await screen.tap('Conclusion');
  const { component, inputs, dismiss } = screen.overlay();
  expect(component).toBe(NenItemConclusionPage);
  await (inputs['save'] as (conclusion: string) => Promise<void>)('Paint soon');
  await dismiss();
  await screen.settle();
  expect(screen.text('app-card')).toContain('Paint soon');
  expect(await screen.jobs()).toMatchObject([{ eventParams: { uuid: 'frames', options: { syncNenCards: false } } }]);
  await screen.tap('Window frames');
  expect(screen.visited).toEqual(['/specifications/detail/building/nen2767/frames']);
});

test('a building whose condition is asked for later has it noted for its parts, unless it is still on its way', async () => {
  const screen = await openPage(NEN2767Page);
  await screen.get(SpecificationService).updateLocal('building', { type_ids: '[2300002]' });
  await screen.store(BuildingPart, { uuid: 'b9', id: 9, name: 'Balconies', base_id: 51 });
  await screen.store(SpecificationBuildingPart, { uuid: 'balconies', specification_id: 4, building_part_id: 9 });
  await screen.enter();
  expect(screen.texts('app-card')).toHaveLength(1);
  await screen.get(KeyValueStorage).set('ann.synchronisation.specification-nen2767-score.parents', [4]);
  await screen.enter();
  expect(screen.texts('app-card')).toHaveLength(2);
  const [{ uuid }] = await screen.read(SpecificationNen2767Score, { base_id: 51 });
  expect(await screen.jobs()).toMatchObject([{ eventParams: { uuid } }]);
});

test('what is noted of a building can be read where nothing can be stored', async () => {
  const screen = await openPage(NEN2767Page);
  await screen.get(KeyValueStorage).set('ann.synchronisation.specification-nen2767-score.parents', [4]);
  const noted = { uuid: 'frames', specification_id: 4, base_id: 50, conclusion: 'Paint soon' };
  await screen.store(SpecificationNen2767Score, noted);
  vi.spyOn(screen.get(JobQueueService), 'together').mockRejectedValue(new Error('disk full'));
  await screen.enter();
  expect(screen.text('app-card')).toContain('Paint soon');
});

test('graded defects give the condition of their class; all is stored in one step, and stays typed when that fails', async () => {
  const screen = await openPage(NenItemDetailPage);
  await vi.waitFor(async () => {
    await screen.settle();
    expect(screen.texts('h3')).toEqual(['8 Chalking', '9 Dirt']);
  });
  await screen.fill('Begin', 'nenItems.form.scoreOption.general');
  await screen.fill('End', 'nenItems.form.scoreOption.considerably');
  await screen.fill('Remarks', 'North side');
  expect(screen.texts('[role=tab]')).toEqual(['Minor (3)', 'Major (5)', 'Serious (3)']);

  const failing = vi.spyOn(screen.get(JobQueueService), 'together').mockRejectedValueOnce(new Error('disk full'));
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('Something went wrong')]);
  expect(screen.field('Remarks')?.value).toBe('North side');
  expect(screen.visited).toEqual([]);
  failing.mockRestore();

  await screen.tap('Save');
  expect(await screen.read(SpecificationNen2767Score)).toMatchObject([{ minor: 3, serious: 3, major: 5 }]);
  const [chalking] = await screen.read(SpecificationNenScoreCard, { description: 'Chalking' });
  expect(chalking).toMatchObject({ begin_score: 2, advanced_score: 0, end_score: 3, comment: 'North side' });
  expect(await screen.read(SpecificationNenScoreCard)).toHaveLength(3);
  expect(await screen.jobs()).toMatchObject([{ eventParams: { uuid: 'frames' } }]);
  expect(screen.visited).toEqual(['/specifications/detail/building/nen2767']);
});

test('a condition is not stored below a defect that a sync brought while the page was open', async () => {
  const screen = await openPage(NenItemDetailPage);
  await vi.waitFor(async () => {
    await screen.settle();
    expect(screen.texts('h3')).toEqual(['8 Chalking', '9 Dirt']);
  });
  const [dirt] = await screen.read(SpecificationNenScoreCard, { description: 'Dirt' });
  const cards = screen.get(SpecificationNenScoreCardService);
  await cards.getRepository().update({ uuid: dirt.uuid }, { end_score: 4 });
  await screen.fill('Begin', 'nenItems.form.scoreOption.general');
  await screen.tap('Save');
  expect(await screen.read(SpecificationNen2767Score)).toMatchObject([{ minor: 4 }]);
});
