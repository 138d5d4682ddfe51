import { Column, Entity, PrimaryColumn } from 'typeorm';

/** What the user has changed in a record since the server's row was last seen. */
@Entity({ name: 'local_edits' })
export class LocalEdits {
  /** Of the record. */
  @PrimaryColumn({ type: 'text' })
  uuid: string;

  /** The changed columns, as JSON. */
  @Column({ type: 'text' })
  columns: string;
}
