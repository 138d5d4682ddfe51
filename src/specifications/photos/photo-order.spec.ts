import { metaOf, withCaption } from './photo-order';

test.each([7, 140])('a photo of weight %s keeps its place when its caption changes', weight => {
  const metadata = JSON.parse(metaOf('Door', weight));
  expect(withCaption({ metadata }, 'Rot')).toBe(metaOf('Rot', weight));
});
