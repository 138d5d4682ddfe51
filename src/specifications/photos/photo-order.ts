import type { Attachment } from '../../data/entities/tasks';

/** What a photo without a weight counts as on the server. */
const NO_WEIGHT = 100;

type Meta = Pick<Attachment, 'metadata'>;

export const captionOf = ({ metadata }: Meta): string => metadata.find(part => 'caption' in part)?.caption ?? '';

/** Photos stand in the order of their weights; those without one are the last. */
export const weightOf = ({ metadata }: Meta): number => metadata.find(part => 'weight' in part)?.weight ?? Infinity;

/** The server reads the caption first, then the weight. */
export const metaOf = (caption: string, weight: number): string => JSON.stringify([{ caption }, { weight }]);

/** The same photo in its place, with another caption. */
export function withCaption(photo: Meta, caption: string): string {
  const weight = weightOf(photo);
  return metaOf(caption, Number.isFinite(weight) ? weight : NO_WEIGHT);
}

export const inOrder = <T extends Meta>(photos: T[]): T[] =>
  photos.toSorted((a, b) => (weightOf(a) === weightOf(b) ? 0 : weightOf(a) - weightOf(b)));

/** What changes when a photo takes another's place. Photos that share a weight have no order yet: all get one. */
export function movedMetas(
  photos: (Meta & { uuid: string })[],
  from: number,
  to: number,
): { uuid: string; meta: string }[] {
  const given = photos.map(weightOf);
  const isOrdered = new Set(given).size === given.length && given.every(Number.isFinite);
  const weights = isOrdered ? given : given.map((_, at) => at + 1);
  return photos
    .with(to, photos[from])
    .with(from, photos[to])
    .map((photo, at) => ({ photo, weight: weights[at] }))
    .filter(({ photo, weight }) => weightOf(photo) !== weight)
    .map(({ photo, weight }) => ({ uuid: photo.uuid, meta: metaOf(captionOf(photo), weight) }));
}
