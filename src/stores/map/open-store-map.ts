import type { Overlays } from '../../ui/overlay/overlays.service';

/** The map's drawing code is loaded with the first map. */
export async function openStoreMap(overlays: Overlays, accountIds: (number | null)[]): Promise<void> {
  const { MapViewComponent } = await import('./map-view.modal');
  await overlays.open(MapViewComponent, { accountIds });
}
