import { Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { environment } from '../../core/environment';
import { Translator } from '../../core/translator';
import { allOf, among } from '../../data/sql/rules';
import { NavigationLauncher } from '../../platform/navigation-launcher';
import { AccountService } from '../../services/accounts/account.service';
import { storeJoins } from '../../services/common/joins';
import { GeolocationService } from '../../services/device/geolocation.service';
import { BasePage } from '../../ui/base/base-page';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { type MapMarker, type MapPoint, mapPoint, type MapView } from '../../ui/map/map-view';
import { MapComponent } from '../../ui/map/map.component';
import { reply } from '../../ui/overlay/reply';
import { type ShownStore, storeAddress } from '../store-row/store-row.component';
import { onTiles, storePoint } from './store-point';

const WHOLE_COUNTRY = { center: { lat: 33, lon: 100 }, zoom: 4 };
const ZOOM = { around: 10, store: 12 };

interface StoreMarker extends MapMarker {
  address: string;
  destination: MapPoint;
}

/** Stores on a map, with the user among them; from there a navigation app leads to one. */
@Component({
  selector: 'map-view',
  imports: [IonContent, MapComponent, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'visitExecution.checkIn.mapView' | translate" (closed)="reply.close()" />
    <ion-content [scrollY]="false">
      <app-map
        [view]="view()"
        [tiles]="tiles"
        [withoutTiles]="'visitExecution.checkIn.messages.noMap' | translate"
        (picked)="showWindow($event)"
      />
    </ion-content>
  `,
  styles: 'app-map { height: 100%; }',
})
export class MapViewComponent extends BasePage {
  /** Server ids of the stores. */
  readonly accountIds = input<(number | null)[]>([]);
  readonly reply = reply();
  readonly view = signal<MapView>({ ...WHOLE_COUNTRY, markers: [], circles: [] });
  readonly tiles = environment.storeMap;

  private readonly accounts = inject(AccountService);
  private readonly geolocation = inject(GeolocationService);
  private readonly navigation = inject(NavigationLauncher);
  private readonly translator = inject(Translator);

  override ionViewWillEnter(): void {
    void this.showStores().then(() => this.getUserPosition());
  }

  async getUserPosition(): Promise<void> {
    const { coords } = await this.geolocation.getCurrentPosition();
    const user = mapPoint(coords?.latitude, coords?.longitude);
    const { markers } = this.view();
    if (user) {
      const place = onTiles(user, this.tiles.datum);
      const text = await this.translator.translate('visitDetail.youAreHere');
      this.view.update(view => ({ ...view, markers: [...markers, { ...place, kind: 'self', text }] }));
      // Who has chosen a store meanwhile stays there.
      if (this.view().showsAll || !markers.length) this.showAll(place);
    }
  }

  showAll({ lat, lon }: MapPoint): void {
    this.view.update(view => ({ ...view, center: { lat, lon }, zoom: ZOOM.around, showsAll: true }));
  }

  async showWindow(marker: MapMarker): Promise<void> {
    const { lat, lon, text, address, destination } = marker as StoreMarker;
    this.view.update(view => ({ ...view, center: { lat, lon }, zoom: ZOOM.store, showsAll: false }));
    const keys = ['buttons.close', 'visitExecution.checkIn.navigate'];
    const [no, yes] = await Promise.all(keys.map(key => this.translator.translate(key)));
    const isWanted = await this.utility.ask({ title: text, message: address, buttons: { no, yes } });
    if (isWanted) await this.navigation.navigate([destination.lat, destination.lon]);
  }

  private async showStores(): Promise<void> {
    const query = { ...allOf(among('id', this.accountIds())), groupBy: 'id' };
    const markers = (await this.accounts.findLocalWhereP(query, storeJoins)).flatMap((store): StoreMarker[] => {
      const destination = storePoint(store);
      if (!destination) return [];
      const place = onTiles(destination, this.tiles.datum);
      const address = storeAddress(store as ShownStore) ?? '';
      return [{ ...place, kind: 'place', text: store.name, isPicked: true, address, destination }];
    });
    this.view.update(view => ({ ...view, markers }));
    // The device may look for its place for a while.
    if (markers.length) this.showAll(markers[0]);
  }
}
