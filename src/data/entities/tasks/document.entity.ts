import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'documents' })
export class Document extends BaseModel {
  table = 'documents';

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'text' })
  path: string;

  @Column({ type: 'text' })
  mime: string;

  @Column({ type: 'int' })
  folder_id: number;

  @Column({ type: 'text' })
  document_full_path: string;
}
