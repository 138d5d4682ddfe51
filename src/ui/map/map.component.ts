import { afterRenderEffect, Component, DestroyRef, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';
import { circle, control, divIcon, layerGroup, map, type Map, marker, tileLayer } from 'leaflet';
import { environment } from '../../core/environment';
import type { MapMarker, MapPoint, MapView } from './map-view';

/** Without the tile server the markers stand on a plain ground. */
@Component({
  selector: 'app-map',
  template: '',
  styleUrl: './map.component.css',
  // The map draws its own elements.
  encapsulation: ViewEncapsulation.None,
})
export class MapComponent {
  readonly view = input.required<MapView>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);
  private readonly drawn = layerGroup();
  private map?: Map;
  private center?: MapPoint;

  constructor() {
    afterRenderEffect(() => this.draw(this.view()));
  }

  private draw({ center, zoom, markers, circles }: MapView): void {
    this.map ??= this.create();
    // The user may have moved the map meanwhile.
    if (center.lat !== this.center?.lat || center.lon !== this.center.lon) {
      this.map.setView([center.lat, center.lon], zoom, { animate: false });
      this.center = center;
    }
    this.drawn.clearLayers();
    for (const { lat, lon, radius } of circles) circle([lat, lon], { radius, interactive: false }).addTo(this.drawn);
    markers.forEach(place => this.addMarker(place));
  }

  private addMarker({ lat, lon, kind, text, open }: MapMarker): void {
    const icon = divIcon({
      className: `pin ${kind}`,
      iconSize: [44, 44],
      iconAnchor: kind === 'self' ? [22, 22] : [22, 44],
    });
    const label = document.createElement('b');
    label.textContent = text;
    const pin = marker([lat, lon], { icon, title: text }).addTo(this.drawn);
    pin.bindPopup(label, { autoClose: false, closeButton: false, offset: [0, kind === 'self' ? -8 : -30] });
    if (open) pin.openPopup();
  }

  private create(): Map {
    const container = this.host.appendChild(document.createElement('div'));
    const created = map(container, { zoomControl: false });
    created.attributionControl.setPrefix(false);
    const { tiles, attribution } = environment.visitMap;
    tileLayer(tiles, { attribution, maxZoom: 19 }).addTo(created);
    control.zoom({ position: 'bottomleft' }).addTo(created);
    this.drawn.addTo(created);
    const resized = new ResizeObserver(() => created.invalidateSize());
    resized.observe(container);
    this.destroyRef.onDestroy(() => {
      resized.disconnect();
      created.remove();
    });
    return created;
  }
}
