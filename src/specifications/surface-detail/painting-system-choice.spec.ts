import { systemsWith } from './painting-system-choice';

const links = [
  [1, 10],
  [1, 20],
  [1, 20],
  [2, 10],
  [3, 20],
].map(([painting_system_id, painting_system_filter_option_id]) => ({
  painting_system_id,
  painting_system_filter_option_id,
}));

test.each([
  { options: [], systems: [] },
  { options: [10], systems: [1, 2] },
  { options: [10, 20], systems: [1] },
  { options: [30], systems: [] },
])('the options $options leave the systems $systems', ({ options, systems }) => {
  expect([...systemsWith(options, links)]).toEqual(systems);
});
