import { Injectable } from '@angular/core';

/** The template that was chosen for each specification, by its uuid: it stays while the user looks at other pages. */
@Injectable({ providedIn: 'root' })
export class ChosenTemplates extends Map<string, number> {}
