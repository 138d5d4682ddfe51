import { BeforeInsert, Column, Entity, PrimaryColumn } from 'typeorm';
import { stdListItemI18nKey } from './i18n-key';

@Entity({ name: 'std_list_items' })
export class StandardListItem {
  @Column({ type: 'int', nullable: true })
  id: number | null;

  @PrimaryColumn({ type: 'text' })
  uuid: string;

  @Column({ type: 'text' })
  type: string;

  @Column({ type: 'text' })
  value: string;

  @Column({ type: 'text', nullable: true })
  parent_stdlist_item_uuid: string | null;

  @Column({ type: 'text', nullable: true })
  i18n_key: string | null;

  @BeforeInsert()
  onInsert(): void {
    this.i18n_key = this.getI18nKey();
  }

  getI18nKey(): string {
    return stdListItemI18nKey(this.type, this.value);
  }
}
