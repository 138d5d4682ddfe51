import type { Attachment } from '../../data/entities/tasks';

type Meta = Pick<Attachment, 'metadata'>;

export const captionOf = ({ metadata }: Meta): string => metadata.find(part => 'caption' in part)?.caption ?? '';

/** Photos stand in the order of their weights; those without one are the last. */
export const weightOf = ({ metadata }: Meta): number => metadata.find(part => 'weight' in part)?.weight ?? Infinity;

/** The server reads the caption first, then the weight. */
export const metaOf = (caption: string, weight: number): string => JSON.stringify([{ caption }, { weight }]);

export const inOrder = <T extends Meta>(photos: T[]): T[] =>
  photos.toSorted((a, b) => (weightOf(a) === weightOf(b) ? 0 : weightOf(a) - weightOf(b)));
