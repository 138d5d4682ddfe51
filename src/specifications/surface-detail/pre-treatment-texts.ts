import type { WritableSignal } from '@angular/core';
import type { SurfacePreTreatment } from '../../services/specifications/surfaces/surface-writer.service';
import type { NamedText } from '../texts/texts.modal';

const order = new Intl.Collator(undefined, { numeric: true });

/** P9 comes before P10. */
export const byCode = (a: { code?: string | null; name: string | null }, b: typeof a): number =>
  order.compare(`${a.code}${a.name}`, `${b.code}${b.name}`);

export const inOrder = (entries: SurfacePreTreatment[]): SurfacePreTreatment[] =>
  entries.toSorted((a, b) => byCode({ ...a, code: a.pre_treatment_code }, { ...b, code: b.pre_treatment_code }));

/** Inputs of the dialog that rewrites the texts of some chosen entries. They are stored with their surface. */
export const textsOf = (selected: WritableSignal<SurfacePreTreatment[]>, entries = selected()) => ({
  title: 'preTreatments.edit',
  texts: entries.map(({ pre_treatment_code: code, name, description }) => ({ code, name, description })),
  save: (texts: NamedText[]) => {
    const edited = new Map(entries.map(({ uuid }, at) => [uuid, texts[at]]));
    selected.update(all => all.map(entry => ({ ...entry, ...pickTexts(edited.get(entry.uuid) ?? entry) })));
  },
});

const pickTexts = ({ name, description }: Pick<NamedText, 'name' | 'description'>) => ({ name, description });
