import { booleanAttribute, Component, effect, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { businessOutline } from 'ionicons/icons';
import { Network } from '../../platform/network';
import type { AttachmentService } from '../../services/attachments/attachment.service';
import { PictureIntake } from '../../services/attachments/picture-intake.service';
import { PictureService } from '../../services/device/picture.service';
import { DataPictureComponent } from '../../ui/picture/data-picture.component';

export interface ShownPicture {
  uuid: string | null;
  file: string | null;
}

/** The one photo or logo of a specification. A tap replaces it at once, whatever else of the page is saved. */
@Component({
  selector: 'app-specification-picture',
  imports: [DataPictureComponent, TranslatePipe],
  template: `
    <button type="button" (click)="choose()">
      <span class="visually-hidden">{{ label() }}</span>
      <app-data-picture [cover]="cover()" [icon]="icon" [file]="current().file" />
      <span class="hint">{{ 'buttons.tapToEdit' | translate }}</span>
    </button>
  `,
  styleUrl: './specification-picture.component.css',
})
export class SpecificationPictureComponent {
  readonly label = input.required<string>();
  readonly service = input.required<AttachmentService>();
  readonly specificationUuid = input.required<string>();
  readonly picture = input.required<ShownPicture>();
  readonly cover = input(false, { transform: booleanAttribute });
  readonly current = linkedSignal(() => this.picture());
  readonly icon = businessOutline;

  private readonly network = inject(Network);
  private readonly pictures = inject(PictureService);
  private readonly intake = inject(PictureIntake);

  constructor() {
    effect(() => void this.fetch(this.picture()));
  }

  choose(): Promise<void> {
    return this.pictures.addPictures(([uri]) => uri && this.replace(uri), 1);
  }

  /** A sync brings the records alone; the files come once somebody looks at them. */
  private async fetch({ uuid, file }: ShownPicture): Promise<void> {
    if (!uuid || file || !this.network.online) return;
    const attachment = await this.service().findOneLocalP({ uuid });
    const fetched = attachment && (await this.service().insertRemoteAttachmentInLocal({ attachment }));
    if (fetched && this.current().uuid === uuid) this.current.set({ uuid, file: fetched.file_path });
  }

  private async replace(uri: string): Promise<void> {
    const [service, related_model_uuid] = [this.service(), this.specificationUuid()];
    // Two devices may each have given it one: the other would show again.
    const old = await service.findLocalP({ related_model_uuid, type_id: service.attachmentType, deleted_at: null });
    const oldUuids = old.map(({ uuid }) => uuid);
    const added = await this.intake.replace(service, related_model_uuid, uri, oldUuids);
    if (added) this.current.set({ uuid: added.uuid, file: added.file_path });
  }
}
