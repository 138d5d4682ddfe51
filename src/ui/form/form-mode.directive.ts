import { Directive, inject, input } from '@angular/core';

/** Tells all fields inside whether they can be changed: `<ion-content [formMode]="editableMode()">`. */
@Directive({ selector: '[formMode]' })
export class FormModeDirective {
  readonly formMode = input.required<boolean>();
}

/** For fields: whether the form around them is being edited. A form without a mode always is. */
export function isBeingEdited(): () => boolean {
  const form = inject(FormModeDirective, { optional: true });
  return () => form?.formMode() ?? true;
}
