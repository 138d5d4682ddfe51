import { Injectable } from '@angular/core';
import { SpecificationAttachmentType } from '../../data/entities/tasks';
import { SpecificationPictureService } from './specification-picture.service';

@Injectable({ providedIn: 'root' })
export class SpecificationPhotoService extends SpecificationPictureService {
  override readonly attachmentType: SpecificationAttachmentType = SpecificationAttachmentType.SPECIFICATION_PHOTO;
  override readonly uploadApiRoute = 'specifications';
  override readonly relatedModelEntity = 'Specification';
  override readonly modelStorageKey: string = 'specification-photo';
  override readonly apiIncludes = ['specifications'];
  protected readonly parents = 'specifications';
}
