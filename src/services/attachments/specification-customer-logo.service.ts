import { Injectable } from '@angular/core';
import { SpecificationAttachmentType } from '../../data/entities/tasks';
import { SpecificationPhotoService } from './specification-photo.service';

@Injectable({ providedIn: 'root' })
export class SpecificationCustomerLogoService extends SpecificationPhotoService {
  override readonly attachmentType = SpecificationAttachmentType.SPECIFICATION_CUSTOMER_LOGO;
  override readonly modelStorageKey = 'specification-customer-logo';
  override readonly remoteAppends = [];
}
