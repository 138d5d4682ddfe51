import { booleanAttribute, Component, inject, input, resource } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { imageOutline } from 'ionicons/icons';
import { DeviceFiles } from '../../platform/device-files';
import { dataFilePath } from '../../services/device/data-file';

/**
 * A picture on the device: `<app-data-picture [file]="attachment.file_path" />` for one among the app's own files,
 * `[uri]` for one that the camera has just taken. With `cover` it fills an area of its own shape.
 */
@Component({
  selector: 'app-data-picture',
  imports: [IonIcon, TranslatePipe],
  host: { '[class.cover]': 'cover()' },
  template: `
    @if (url.hasValue()) {
      <img loading="lazy" decoding="async" [src]="url.value()" [alt]="'pictures.preview' | translate" />
    } @else if (!url.isLoading()) {
      <ion-icon [icon]="icon()" aria-hidden="true" />
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      min-height: 120px;
      border-radius: 10px;
      overflow: hidden;
      background: var(--ion-color-light);
    }

    img {
      display: block;
      max-width: 100%;
      max-height: var(--app-picture-height, none);
    }

    :host(.cover) {
      aspect-ratio: 16 / 9;
      border-radius: 0;
    }

    :host(.cover) img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }

    ion-icon {
      font-size: var(--app-picture-icon, 2.5rem);
      color: var(--app-text-muted);
    }
  `,
})
export class DataPictureComponent {
  readonly file = input<string | null>();
  readonly uri = input<string>();
  /** Stands in place of no picture. */
  readonly icon = input(imageOutline);
  readonly cover = input(false, { transform: booleanAttribute });
  private readonly files = inject(DeviceFiles);
  readonly url = resource({
    params: () => (this.uri() || this.file() ? { uri: this.uri(), file: this.file()! } : undefined),
    loader: async ({ params: { uri, file } }) => this.files.toWebUrl(uri ?? (await dataFilePath(this.files, file))),
  });
}
