/*
 * Builds a small library of documents: one root folder, a folder below it for each key of the
 * library, and in it the PDF files listed there plus a checklist. A document becomes a row for its
 * details and a separate entry for its content.
 */
import { pdf } from './pdf.ts';
import type { DemoFile } from './types.ts';
import type { Team } from './users.ts';
import type { World } from './world.ts';

const library = {
  'General Standard': ['Shop front', 'Paint aisle', 'Colour wall'],
  'Control Standard': ['Monthly shelf check'],
  'Mass Standard': ['Pallet display', 'Season corner'],
};

export function addDocuments(world: World, { by }: Team): void {
  const owner_id = by['manager']!.id;
  const root = world.add('document-folders', { name: 'Retail Standard', parent_folder_id: null, owner_id });
  const add = (folder: string, folder_id: number, name: string, mime: string, content: DemoFile['content']) => {
    // Runs of other characters become one hyphen: Mass Standard - Pallet display.pdf ends as
    // mass-standard-pallet-display.pdf. The folder name keeps the checklists apart.
    const path = `retail-standard/${folder} - ${name}`.toLowerCase().replace(/[^a-z0-9./]+/g, '-');
    const document = world.add('documents', {
      name,
      path,
      mime,
      folder_id,
      document_full_path: `/documents/${path}`,
      owner_id,
    });
    // The uuid of the row is the key to its content.
    world.files[document.uuid] = { mime, content };
  };
  for (const [name, documents] of Object.entries(library)) {
    const folder = world.add('document-folders', { name, parent_folder_id: root.id, owner_id });
    for (const title of documents) {
      add(
        name,
        folder.id,
        `${title}.pdf`,
        'application/pdf',
        pdf([title, '', 'Keep the shelf full, clean and priced.']),
      );
    }
    add(name, folder.id, 'Checklist.csv', 'text/csv', 'Item,Checked\nPrice tags,\nColour cards,\nDisplay,\n');
  }
}
