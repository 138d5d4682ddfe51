/*
 * Adds attachment rows together with the files behind them, joined by the uuid of the row:
 * metadata goes to `attachments`, content to `world.files`. Pictures come from a small cache, so
 * many rows share the same bytes. The photos of visits and checks are chosen from rows already in
 * the world, so those have to be added first.
 */
import { picture } from './png.ts';
import { Random } from './random.ts';
import type { DemoFile } from './types.ts';
import { COMPLETED, IN_PROGRESS } from './visits.ts';
import type { Stored, World } from './world.ts';

const VISIT_PHOTO = 220053;
const CLUSTER_PHOTO = 220099;

export interface AttachmentOptions {
  /** Resource of the record that the file belongs to. */
  entity: string;
  record: Stored;
  type: number;
  owner_id: number;
  created_at: string;
  title?: string;
  caption?: string;
  weight?: number;
}

export function addAttachment(world: World, options: AttachmentOptions, extension: string, file: DemoFile): Stored {
  const { entity, record, type, owner_id, created_at, title = null, caption = '', weight = 100 } = options;
  const row = world.add('attachments', {
    entity,
    entity_uuid: record.uuid,
    type_id: type,
    title,
    meta: [{ caption }, { weight }],
    approval_status_id: null,
    mime: file.mime,
    owner_id,
    created_at,
    updated_at: created_at,
  });
  // The path is built from the row's own uuid, so it has to wait until the row exists.
  row['path'] = `${row.uuid}.${extension}`;
  world.files[row.uuid] = file;
  return row;
}

export function addPicture(world: World, options: AttachmentOptions): Stored {
  return addAttachment(world, options, 'png', { mime: 'image/png', content: wallOf(options.record.uuid) });
}

/**
 * Keyed by the first character of a uuid and kept for the life of the module, so worlds built in
 * one process share these pictures.
 */
const walls = new Map<string, Uint8Array>();

/** A dozen different pictures are enough, whatever the number of attachments. */
function wallOf(name: string): Uint8Array {
  const kind = name[0]!;
  let known = walls.get(kind);
  if (!known) {
    const random = new Random(`wall ${kind}`);
    const tone = () => random.int(90, 235);
    // The second colour is drawn apart and lowered by 60, which keeps its channels between 30 and
    // 175, within a byte.
    walls.set(
      kind,
      (known = picture([tone(), tone(), tone()], [tone() - 60, tone() - 60, tone() - 60], random.next())),
    );
  }
  return known;
}

/** Photos of stores and of availability checks; surveys and specifications add their own. */
export function addVisitPhotos(world: World): void {
  const random = world.random('photos');
  const add = (entity: string, record: Stored, type: number) =>
    addPicture(world, { entity, record, type, owner_id: record.owner_id!, created_at: record.updated_at });
  for (const visit of world.rows('visits')) {
    const isLeftOpen = visit['status_id'] === IN_PROGRESS && visit['visit_plan_id'] !== null;
    // Planned visits left in progress get a photo without a draw; completed ones get one in about
    // 8 of 100 cases. The draw is skipped for the former, so reordering the condition changes the
    // later draws.
    if (isLeftOpen || (visit['status_id'] === COMPLETED && random.chance(0.08))) add('visits', visit, VISIT_PHOTO);
  }
  for (const check of world.rows('account-product-clusters')) {
    if (check['is_available'] && random.chance(0.05)) add('account-product-clusters', check, CLUSTER_PHOTO);
  }
}
