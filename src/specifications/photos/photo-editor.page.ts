import { Component, DestroyRef, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton, IonContent, IonFooter, IonHeader, IonIcon, IonInput, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import {
  arrowForward,
  close,
  documentOutline,
  ellipseOutline,
  shapesOutline,
  squareOutline,
  trashOutline,
} from 'ionicons/icons';
import { serializeError } from '../../core/serialize-error';
import { oneAtATime } from '../../core/one-at-a-time';
import type { Attachment } from '../../data/entities/tasks';
import { DeviceFiles } from '../../platform/device-files';
import { PictureIntake } from '../../services/attachments/picture-intake.service';
import { SpecificationSurfacePhotoService } from '../../services/attachments/specification-surface-photo.service';
import { dataFilePath, newFileName } from '../../services/device/data-file';
import { PictureService } from '../../services/device/picture.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { BasePage } from '../../ui/base/base-page';
import { FooterActionComponent } from '../../ui/header/footer-action.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { BackButtonComponent } from '../../ui/toolbar/back-button.component';
import { askBeforeLosing } from '../../ui/unsaved/unsaved-input';
import { type ColourMode, type Colours, PhotoCanvas, TRANSPARENT } from './photo-canvas';
import { captionOf, withCaption } from './photo-order';

const SECTION = 'specification-surface-photo-editor';
const PALETTE = ['white', 'grey', 'black', 'red', 'orange', 'yellow', 'blue', 'green', 'indigo'];

/** Draws on the photo of a surface and writes its caption. A drawing makes a new photo in the place of the old one. */
@Component({
  selector: 'app-photo-editor',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    FooterActionComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonInput,
    NoticeComponent,
    TranslatePipe,
  ],
  templateUrl: './photo-editor.page.html',
  styleUrl: './photo-editor.page.css',
})
export class PhotoEditorComponent extends BasePage {
  readonly photo = signal<Attachment | null | undefined>(undefined);
  readonly caption = signal('');
  readonly colours = signal<Colours>({ fill: TRANSPARENT, stroke: 'black' });
  readonly panel = signal<'shapes' | ColourMode | null>(null);
  readonly canvas = signal<PhotoCanvas | null>(null);
  readonly palette = [{ name: 'transparent', value: TRANSPARENT }, ...PALETTE.map(name => ({ name, value: name }))];
  readonly shapes = [
    { kind: 'rectangle', icon: squareOutline },
    { kind: 'circle', icon: ellipseOutline },
    { kind: 'arrow', icon: arrowForward },
  ] as const;
  readonly modes = [
    { mode: 'fill', text: 'photoEditor.fill' },
    { mode: 'stroke', text: 'photoEditor.outline' },
  ] as const;
  readonly icons = { shapes: shapesOutline, remove: trashOutline, close, missing: documentOutline };

  private readonly area = viewChild.required<ElementRef<HTMLDivElement>>('area');
  private readonly address = inject(ActivatedRoute).snapshot.paramMap;
  private readonly files = inject(DeviceFiles);
  private readonly photos = inject(SpecificationSurfacePhotoService);
  private readonly pictures = inject(PictureService);
  private readonly pictureIntake = inject(PictureIntake);
  private readonly jobQueue = inject(JobQueueService);
  private readonly navigation = inject(NavController);
  private readonly input = askBeforeLosing(() => [this.caption(), !!this.canvas()?.hasShapes]);
  /** Turning the device gives the photo another size. */
  private readonly resizes = new ResizeObserver(() => this.canvas()?.fit());
  readonly photosHref = `/specifications/detail/${this.address.get('uuid')}/surfaces/${this.address.get('surfaceUuid')}/photos`;

  constructor() {
    super();
    inject(DestroyRef).onDestroy(() => {
      this.resizes.disconnect();
      this.canvas()?.destroy();
    });
  }

  /** The editor keeps what is drawn until it is left. */
  override ionViewWillEnter(): void {}

  async ionViewDidEnter(): Promise<void> {
    if (this.photo()) return;
    const photo = await this.photos.findOneLocalP({ uuid: this.address.get('photoUuid')!, deleted_at: null });
    this.photo.set(photo?.file_path ? photo : null);
    if (!photo?.file_path) return;
    this.caption.set(captionOf(photo));
    try {
      const image = new Image();
      image.src = await this.files.toWebUrl(await dataFilePath(this.files, photo.file_path));
      await image.decode();
      this.canvas.set(new PhotoCanvas(this.area().nativeElement, image));
      this.resizes.observe(this.area().nativeElement);
    } catch (error) {
      this.logFailure(error, 'Error trying to load specification surface photo editor.');
      this.photo.set(null);
    }
  }

  setColour(mode: ColourMode, colour: string): void {
    this.canvas()?.recolour(mode, colour);
    this.colours.update(colours => ({ ...colours, [mode]: colour }));
    this.panel.set(null);
  }

  /** Whatever fails, drawing and caption stay. */
  readonly save = oneAtATime(async () => {
    const photo = this.photo()!;
    const meta = withCaption(photo, this.caption());
    try {
      if (this.canvas()?.hasShapes) await this.saveImage(photo, meta);
      else await this.jobQueue.update(this.photos, photo.uuid, { meta });
    } catch (error) {
      this.logFailure(error, 'Could not save the image.');
      this.utility.presentI18nToast('pictures.message.copyError', 'danger');
      return;
    }
    this.utility.presentI18nToast('pictures.message.saveSuccess', 'success');
    this.input.isStored();
    await this.navigation.navigateBack(this.photosHref);
  });

  private async saveImage(old: Attachment, meta: string): Promise<void> {
    const { related_model_uuid, type_id } = old;
    const file_path = newFileName(related_model_uuid!, 'jpg');
    await this.pictures.saveBase64JPGInLibrary(this.canvas()!.toJpeg(), file_path);
    await this.pictureIntake.exchange(this.photos, { related_model_uuid, type_id, file_path, meta }, old.uuid);
  }

  private logFailure(error: unknown, message: string): void {
    void this.logger.error({ section: SECTION, error: serializeError(error), error_text: String(error) }, message);
  }
}
