import { mergeNotes } from './merge-notes';

test.each([
  ['two new notes', [''], 'Two orders', 'Ring twice', 'Ring twice\nTwo orders'],
  [
    'what both have stands there once',
    ['Samples'],
    'Samples\nTwo orders',
    'Samples\nRing',
    'Samples\nRing\nTwo orders',
  ],
  ['a line written anew', ['Two', ''], 'Two orders', 'Two\nRing', 'Ring\nTwo orders'],
  ['a line taken out', ['Samples\nKey'], 'Key', 'Samples\nKey\nRing', 'Key\nRing'],
  ['a line that the other has taken out', ['Samples'], 'Samples\nTwo orders', '', 'Two orders'],
  ['the answer to "Two" was lost', ['', 'Two'], 'Two orders', 'Two\r\nRing', 'Ring\nTwo orders'],
  ['the answer was lost, then all was taken back', ['', 'Two'], '', 'Two\nRing', 'Ring'],
  ['the same blanks as the server', [''], 'Two orders ', 'Two orders\nRing', 'Two orders\nRing'],
  [
    'a line that stands below each room',
    ['Hall\n2 cans'],
    'Hall\n2 cans\nAttic\n2 cans',
    'Hall\n2 cans\nRing',
    'Hall\n2 cans\nRing\nAttic\n2 cans',
  ],
  [
    'a line written anew stays in its place',
    ['Hall\n2 cans\nAttic'],
    'Hall\n3 cans\nAttic',
    'Hall\n2 cans\nAttic\nRing',
    'Hall\n3 cans\nAttic\nRing',
  ],
  [
    'the same amount in the rooms of both',
    ['Hall\n2 cans'],
    'Hall\n2 cans\nAttic\n2 cans',
    'Hall\n2 cans\nCellar\n2 cans',
    'Hall\n2 cans\nCellar\n2 cans\nAttic\n2 cans',
  ],
  ['paragraphs', [null], 'Two orders\n\nCall Jan', 'Ring', 'Ring\nTwo orders\n\nCall Jan'],
])('notes of two: %s', (_, earlier, mine, theirs, merged) => {
  expect(mergeNotes({ earlier, mine, theirs })).toBe(merged);
  // Sent and changed by the other again, it neither doubles nor grows.
  const again = { earlier: [theirs, merged], mine: merged, theirs: `${merged}\nLater` };
  expect(mergeNotes(again)).toBe(`${merged}\nLater`);
});
