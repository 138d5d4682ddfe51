import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'painting_system_painting_system_layer' })
export class PaintingSystemPaintingSystemLayer extends BaseModel {
  table = 'painting_system_painting_system_layer';

  @Column({ type: 'int', nullable: true })
  painting_system_id: number | null;

  @Column({ type: 'int', nullable: true })
  painting_system_layer_id: number | null;
}
