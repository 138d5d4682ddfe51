/*
 * Gets pictures from the camera or the library to a callback, and writes pictures into the app's
 * data directory. `addPictures` shows the choice and starts `takePicture` or `selectPictures`,
 * which can also be called directly. A picture left over from an ended app is offered before the
 * camera opens. Errors of the camera, the picker and the copy pass through `orToast`, which logs
 * them, tells the user and gives undefined; only `saveBase64JPGInLibrary` hands its error on to
 * the caller.
 */
import { Injectable, inject } from '@angular/core';
import { ActionSheetController, AlertController } from '@ionic/angular';
import { shownTime } from '../../core/dates';
import { isStorageFull, STORAGE_FULL } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { LoggerService } from '../../core/logger.service';
import { oneAtATime } from '../../core/one-at-a-time';
import { serializeError } from '../../core/serialize-error';
import { Translator } from '../../core/translator';
import { DeviceCamera } from '../../platform/device-camera';
import { DeviceFiles } from '../../platform/device-files';
import { DeviceInformation } from '../../platform/device-information';
import { PicturePicker } from '../../platform/picture-picker';
import { AuthService } from '../users/auth.service';
import { dataFilePath, newFileName } from './data-file';
import type { PictureLocation } from './picture-path';
import { type RestoredPicture, RestoredPictures } from './restored-pictures.service';

export const PICTURE_QUALITY = 70;
export const PICTURE_MAX_WIDTH = 800;
export const PICTURE_MAX_HEIGHT = 800;

/**
 * Camera and picker are asked for the same size and quality, whichever way the user chooses.
 */
const SIZE = { quality: PICTURE_QUALITY, width: PICTURE_MAX_WIDTH, height: PICTURE_MAX_HEIGHT };
const MOST_PICTURES = 100;
const JPEG_PREFIX = 'data:image/jpeg;base64,';

/** Users of this country may only take new pictures. */
const CAMERA_ONLY_COUNTRY = 44;

/**
 * Called with at least one address, and not at all when the user cancels or nothing could be read.
 * A returned promise is awaited.
 */
export type PicturesCallback = (uris: string[]) => unknown;

/**
 * `name` is the bare file name, `nativeURL` the same name with the data directory before it.
 */
export interface DataFile {
  name: string;
  nativeURL: string;
}

@Injectable({ providedIn: 'root' })
export class PictureService {
  private readonly actionSheets = inject(ActionSheetController);
  private readonly alerts = inject(AlertController);
  private readonly authService = inject(AuthService);
  private readonly camera = inject(DeviceCamera);
  private readonly device = inject(DeviceInformation);
  private readonly feedback = inject(Feedback);
  private readonly files = inject(DeviceFiles);
  private readonly logger = inject(LoggerService);
  private readonly picker = inject(PicturePicker);
  private readonly restoredPictures = inject(RestoredPictures);
  private readonly translator = inject(Translator);

  /** Resolves once the choice is shown; the pictures come to the callback. */
  readonly addPictures = oneAtATime(async (callback: PicturesCallback, limit: number = MOST_PICTURES) => {
    const user = await this.authService.getAuthenticatedUserP();
    const text = (key: string) => this.translator.translate(key);
    const library = {
      text: await text('pictures.selectFromLibrary'),
      // Returns nothing, so the sheet does not wait for the pictures.
      handler: () => void this.selectPictures(callback, limit),
    };
    const sheet = await this.actionSheets.create({
      header: await text('pictures.label'),
      buttons: [
        { text: await text('pictures.takeAPicture'), handler: () => void this.takePicture(callback) },
        ...(user?.country_id === CAMERA_ONLY_COUNTRY ? [] : [library]),
        { text: await text('common.cancel'), role: 'cancel' },
      ],
    });
    // The guard around this method lasts until the sheet is shown: a second tap during the steps
    // above opens no second one.
    await sheet.present();
  });

  /** One for which the app was ended is offered first, until it or a new one is taken. */
  async takePicture(callback: PicturesCallback): Promise<void> {
    const restored = await this.restoredPictures.find();
    const answer = restored && (await this.offer(restored));
    // A tap beside the alert decides nothing: no camera opens, and the picture is offered again
    // next time.
    if (answer === 'backdrop') return;
    const uri = answer === 'confirm' ? restored!.path : await this.openCamera();
    // Null is a cancelled camera, undefined a failed one of which the user was already told.
    // Either way a restored picture stays stored.
    if (!uri) return;
    await callback([uri]);
    // Comes after the callback on purpose: if that fails, the restored picture is not lost and
    // will be offered again.
    if (restored) await this.restoredPictures.forget();
  }

  async selectPictures(callback: PicturesCallback, limit = MOST_PICTURES): Promise<void> {
    const options = { ...SIZE, maximum: limit };
    // After a failure the list is empty, so the callback is not called.
    const chosen = (await this.orToast(this.picker.pickPictures(options), 'pictures.message.selectError')) ?? [];
    if (chosen.includes(null)) this.feedback.presentI18nToast('pictures.message.unreadable', 'danger');
    const uris = chosen.filter(uri => uri !== null);
    if (uris.length) await callback(uris);
  }

  /** Copies the picture beside the app's own data, named after its record. */
  async savePictureInLibrary({
    picturePath,
    pictureFileName,
    relatedModelUuid,
  }: PictureLocation & { relatedModelUuid: string }): Promise<DataFile | undefined> {
    // Keeps the extension of the source: "a.PNG" for the record "visit-1" becomes "visit-1_", 12
    // random characters and ".PNG".
    const name = newFileName(relatedModelUuid, pictureFileName.split('.').at(-1));
    const from = `${picturePath}${picturePath.endsWith('/') ? '' : '/'}${pictureFileName}`;
    // Finding the path and copying share one promise, so that an error in either reaches
    // `orToast`.
    const copy = async () => {
      const nativeURL = await dataFilePath(this.files, name);
      await this.files.copy(from, nativeURL);
      void this.logger.debug({ name, nativeURL }, 'Image saved to the Library');
      return { name, nativeURL };
    };
    return this.orToast(copy(), 'pictures.message.copyError', "Couldn't save image into Library.");
  }

  /** Rejects when the picture was not written: nobody may go on without the file. */
  async saveBase64JPGInLibrary(dataUrl: string, fileName: string): Promise<void> {
    try {
      const nativeURL = await dataFilePath(this.files, fileName);
      // `atob` accepts only the base64 part and would throw on the prefix. Text without the prefix
      // passes unchanged.
      await this.files.write(nativeURL, base64toBlob(dataUrl.replace(JPEG_PREFIX, ''), 'image/jpeg'));
      void this.logger.debug({ file_name: fileName, nativeURL }, 'File saved as JPG');
    } catch (error) {
      const details = { section: 'specification-surface-photo-editor', error: serializeError(error) };
      void this.logger.error(details, 'Could not save the image as JPG.');
      throw error;
    }
  }

  /**
   * Gives the address of the picture, null when the user took none, or undefined after a failure.
   */
  private openCamera(): Promise<string | null | undefined> {
    const options = { ...SIZE, allowEdit: this.device.platform === 'ios', saveToAlbum: true };
    return this.orToast(this.camera.takePicture(options), 'pictures.message.takeError');
  }

  /**
   * Resolves with the role that closed the alert: "confirm" to use the old picture, "cancel" to
   * take a new one, "backdrop" for a tap beside it.
   */
  private async offer({ restored_at }: RestoredPicture): Promise<string | undefined> {
    const text = (key: string, params = {}) => this.translator.translate(`pictures.restored.${key}`, params);
    const alert = await this.alerts.create({
      header: await text('title'),
      message: await text('message', { time: shownTime(restored_at) }),
      buttons: [
        { text: await text('buttons.no'), role: 'cancel' },
        { text: await text('buttons.yes'), role: 'confirm' },
      ],
    });
    await alert.present();
    return (await alert.onDidDismiss()).role;
  }

  /**
   * Waits for work that has already begun. `key` is the toast and, unless a `message` is given,
   * the log text too; a full storage replaces the toast by its own, as the user can do something
   * about that.
   */
  private async orToast<T>(work: Promise<T>, key: string, message = key): Promise<T | undefined> {
    try {
      return await work;
    } catch (error) {
      void this.logger.error({ section: 'picture-service', error: serializeError(error) }, message);
      this.feedback.presentI18nToast(isStorageFull(error) ? STORAGE_FULL : key, 'danger');
      return undefined;
    }
  }
}

/**
 * `atob` gives one character for each byte, with codes from 0 to 255, so every code fits into the
 * array: "\xff" becomes 255.
 */
export const base64toBlob = (base64: string, type = ''): Blob =>
  new Blob([Uint8Array.from(atob(base64), character => character.charCodeAt(0))], { type });
