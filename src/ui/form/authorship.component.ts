import { booleanAttribute, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { shownTime } from '../../core/dates';
import { ShownValueComponent } from './shown-value.component';

interface Authored {
  created_at: string | null;
  updated_at: string | null;
  owner_fullname?: string | null;
  created_by_fullname?: string | null;
  modified_by_fullname?: string | null;
}

/** Who owns a record, who made it and who changed it last. */
@Component({
  selector: 'app-authorship',
  imports: [ShownValueComponent, TranslatePipe],
  template: `
    @if (!withoutOwner()) {
      <app-shown-value
        [label]="'common.owner' | translate"
        [value]="record().owner_fullname || ('common.na' | translate)"
      />
    }
    <app-shown-value
      [label]="'common.createdBy' | translate"
      [value]="(record().created_by_fullname || ('common.na' | translate)) + ', ' + shownTime(record().created_at)"
    />
    <app-shown-value
      [label]="'common.modifiedBy' | translate"
      [value]="(modifier() || ('common.na' | translate)) + ', ' + shownTime(record().updated_at)"
    />
  `,
  styles: ':host { display: contents; }',
})
export class AuthorshipComponent {
  readonly record = input.required<Authored>();
  /** For pages where the owner can be changed. */
  readonly withoutOwner = input(false, { transform: booleanAttribute });
  protected readonly shownTime = shownTime;
  readonly modifier = computed(() => this.record().modified_by_fullname || this.record().created_by_fullname);
}
