/*
 * Sets the fixed values with which the inherited AttachmentService handles one type of attachment.
 * It adds no methods of its own. attachmentServiceOf hands out this class for files of that type
 * that carry no survey_uuid.
 */
import { Injectable } from '@angular/core';
import { AttachmentType } from '../../data/entities/tasks';
import { AttachmentService } from './attachment.service';

/** Photos that show which products an account has on its shelves. */
@Injectable({ providedIn: 'root' })
export class AccountProductClusterAttachmentService extends AttachmentService {
  override readonly attachmentType = AttachmentType.ACCOUNT_PRODUCT_CLUSTER;
  override readonly uploadApiRoute = 'account-product-clusters';
  override readonly relatedModelEntity = 'AccountProductClusters';
  override readonly modelStorageKey = 'account-product-cluster-attachments';
  override readonly apiIncludes = ['accountProductCluster'];
  override readonly remoteAppends = ['attachment_link', 'specification_link'];
  override readonly saveLocally = false;
}
