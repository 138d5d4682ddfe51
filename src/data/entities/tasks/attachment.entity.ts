import { Column, Entity } from 'typeorm';
import { parseJson } from '../../../core/json';
import { BaseModel } from '../../base.model';

/** The caption comes first, the weight second. */
export type AttachmentMetadata = { caption?: string; weight?: number }[];

const defaultMetadata = (): AttachmentMetadata => [{ caption: '' }, { weight: 100 }];

@Entity({ name: 'attachments' })
export class Attachment extends BaseModel {
  table = 'attachments' as const;

  @Column({ type: 'varchar', nullable: true })
  remote_uuid: string | null;

  @Column({ type: 'varchar', nullable: true })
  related_model_uuid: string | null;

  @Column({ type: 'int' })
  type_id: number;

  @Column({ type: 'varchar', nullable: true })
  file_path: string | null;

  @Column({ type: 'varchar', nullable: true })
  meta: string | null;

  @Column({ type: 'int', nullable: true })
  approval_status_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  title: string | null;

  @Column({ type: 'int', nullable: true })
  specification_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  survey_uuid: string | null;

  get metadata(): AttachmentMetadata {
    return parseJson(this.meta, defaultMetadata());
  }

  set metadata(value: AttachmentMetadata | AttachmentMetadata[number] | string | null | undefined) {
    const content = value || defaultMetadata();
    this.meta = JSON.stringify(typeof content === 'string' || Array.isArray(content) ? content : [content]);
  }
}
