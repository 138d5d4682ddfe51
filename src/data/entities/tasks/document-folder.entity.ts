import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'document_folders' })
export class DocumentFolder extends BaseModel {
  table = 'document_folders';

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'int', nullable: true })
  parent_folder_id: number | null;
}
