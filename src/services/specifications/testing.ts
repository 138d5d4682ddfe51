/*
 * Builds the engine for specification tests: demo data, a signed-in adviser and the catalogue rows
 * already in his database.
 */
import { loadDemo } from '../../../backend/load-demo';
import type { DemoData } from '../../../backend/demo/types';
import type { ModelClass } from '../../data/models';
import { Feedback } from '../../core/feedback';
import { TestFeedback } from '../../testing/feedback';
import { startSignedIn, storeRows } from '../testing';

/** The specification adviser of the demo data with the catalogue on his device, before his first sync. */
export async function startAdviser(prepare: (data: DemoData) => void = () => undefined) {
  const data = loadDemo('crm', 'demo');
  // Changes made here are in place before sign-in and before the catalogue is copied, so both see
  // them.
  prepare(data);
  const feedback = new TestFeedback();
  const engine = await startSignedIn(data, {}, [{ provide: Feedback, useValue: feedback }], 'adviser');
  const source = await engine.openDatabase('adviser');
  for (const [table, rows] of Object.entries(data.catalog)) {
    // Catalogue tables without an entity in this database are skipped.
    const known = source.entityMetadatas.find(({ tableName }) => tableName === table);
    if (known) await storeRows(engine, known.target as ModelClass, rows);
  }
  const { store, switches } = engine.backend;
  return { ...engine, data, feedback, store, switches };
}
