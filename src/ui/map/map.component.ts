import {
  afterRenderEffect,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { circle, control, divIcon, layerGroup, map, type Map, marker, tileLayer } from 'leaflet';
import type { MapMarker, MapPoint, MapTiles, MapView } from './map-view';

const RETRY_MS = 30_000;

/** Without the tile server the markers stand on a plain ground. */
@Component({
  selector: 'app-map',
  template: `
    @if (isBlank() && withoutTiles()) {
      <p role="status">{{ withoutTiles() }}</p>
    }
  `,
  styleUrl: './map.component.css',
  // The map draws its own elements.
  encapsulation: ViewEncapsulation.None,
})
export class MapComponent {
  readonly view = input.required<MapView>();
  readonly tiles = input.required<MapTiles>();
  /** Stands on the map while no tiles come. */
  readonly withoutTiles = input('');
  readonly picked = output<MapMarker>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);
  private readonly drawn = layerGroup();
  private map?: Map;
  private center?: MapPoint;
  protected readonly isBlank = signal(false);

  constructor() {
    afterRenderEffect(() => this.draw(this.view()));
  }

  private draw({ center, zoom, showsAll, markers, circles }: MapView): void {
    this.map ??= this.create();
    // The user may have moved the map meanwhile.
    if (center.lat !== this.center?.lat || center.lon !== this.center.lon) {
      if (showsAll) {
        const places = markers.map(({ lat, lon }): [number, number] => [lat, lon]);
        this.map.fitBounds(places, { maxZoom: zoom, padding: [44, 44], animate: false });
      } else this.map.setView([center.lat, center.lon], zoom, { animate: false });
      this.center = center;
    }
    this.drawn.clearLayers();
    for (const { lat, lon, radius } of circles) circle([lat, lon], { radius, interactive: false }).addTo(this.drawn);
    markers.forEach(place => this.addMarker(place));
  }

  private addMarker(place: MapMarker): void {
    const { lat, lon, kind, text, open } = place;
    const icon = divIcon({
      className: `pin ${kind}`,
      iconSize: [44, 44],
      iconAnchor: kind === 'self' ? [22, 22] : [22, 44],
    });
    const pin = marker([lat, lon], { icon, title: text }).addTo(this.drawn);
    if (place.isPicked) {
      pin.on('click', () => {
        // The page may lead back to where the map was before the user moved it.
        this.center = undefined;
        this.picked.emit(place);
      });
      return;
    }
    const label = document.createElement('b');
    label.textContent = text;
    pin.bindPopup(label, { autoClose: false, closeButton: false, offset: [0, kind === 'self' ? -8 : -30] });
    if (open) pin.openPopup();
  }

  private create(): Map {
    const container = this.host.appendChild(document.createElement('div'));
    const created = map(container, { zoomControl: false });
    created.attributionControl.setPrefix(false);
    const { tiles, attribution } = this.tiles();
    const ground = tileLayer(tiles, { attribution, maxZoom: 19 }).addTo(created);
    ground.on('tileload', () => this.isBlank.set(false));
    ground.on('tileerror', () => this.isBlank.set(true));
    const retry = setInterval(() => this.isBlank() && ground.redraw(), RETRY_MS);
    control.zoom({ position: 'bottomleft' }).addTo(created);
    this.drawn.addTo(created);
    const resized = new ResizeObserver(() => created.invalidateSize());
    resized.observe(container);
    this.destroyRef.onDestroy(() => {
      clearInterval(retry);
      resized.disconnect();
      created.remove();
    });
    return created;
  }
}
