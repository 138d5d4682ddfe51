/*
 * Maps transfer orders with a processing status and a set of text fields that keep their
 * capitalised names. The class computes nothing, and the text columns are all nullable, so a row
 * can be stored with some of them unfilled.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'sap_transfer_orders' })
export class SapTransferOrder extends BaseModel {
  table = 'sap_transfer_orders';

  @Column({ type: 'int', nullable: true })
  status_id: number | null;

  /**
   * Nothing in this class sets it together with status_id; the two columns are written separately.
   */
  @Column({ type: 'date', nullable: true })
  processed_at: string | null;

  /**
   * No column name is given, so by default TypeORM takes the property name, capital included.
   * Renaming such a field therefore renames its column. As text, the values also keep leading
   * zeros: '0012' would become 12 as a number.
   */
  @Column({ type: 'text', nullable: true })
  Lgnum: string | null;

  @Column({ type: 'text', nullable: true })
  Nlenr: string | null;

  @Column({ type: 'text', nullable: true })
  Tanum: string | null;

  @Column({ type: 'text', nullable: true })
  Tapos: string | null;

  @Column({ type: 'text', nullable: true })
  Nlpla: string | null;

  @Column({ type: 'text', nullable: true })
  Nltyp: string | null;

  @Column({ type: 'text', nullable: true })
  Vlpla: string | null;

  @Column({ type: 'text', nullable: true })
  Vltyp: string | null;

  @Column({ type: 'text', nullable: true })
  Sobkz: string | null;

  @Column({ type: 'text', nullable: true })
  Zeugn: string | null;

  @Column({ type: 'text', nullable: true })
  Matnr: string | null;

  @Column({ type: 'text', nullable: true })
  Charg: string | null;

  @Column({ type: 'text', nullable: true })
  Nsola: string | null;

  @Column({ type: 'text', nullable: true })
  Altme: string | null;

  @Column({ type: 'text', nullable: true })
  Letyp: string | null;

  @Column({ type: 'text', nullable: true })
  Lenum: string | null;

  @Column({ type: 'text', nullable: true })
  Betyp: string | null;

  @Column({ type: 'text', nullable: true })
  Lgbzo: string | null;

  @Column({ type: 'text', nullable: true })
  Lgtor: string | null;

  @Column({ type: 'text', nullable: true })
  Maktx: string | null;

  @Column({ type: 'text', nullable: true })
  Lnumt: string | null;

  @Column({ type: 'text', nullable: true })
  Letyt: string | null;

  @Column({ type: 'text', nullable: true })
  Nltypt: string | null;

  @Column({ type: 'text', nullable: true })
  Vltypt: string | null;
}
