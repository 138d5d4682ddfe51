/*
 * Lists the contacts that are not deleted, sorted by name, and opens the one that is tapped. The
 * class mostly configures its base, which does the searching and paging, and passes itself to the
 * list component as the source of rows. It listens for saved contacts so that an edit on the
 * detail page shows on return.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Contact } from '../../data/entities/accounts';
import type { StandardListItem } from '../../data/entities/system';
import { allOf, live } from '../../data/sql/rules';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import type { WithJoined } from '../../services/common/joined-columns';
import { contactJoins } from '../../services/common/joins';
import { recordParams } from '../../ui/base/record-param';
import { SearchListBase } from '../../ui/base/search-list-base';
import { ListPageComponent } from '../../ui/list/list-page.component';
import type { ListColumn } from '../../ui/list/list-source';

/**
 * A contact with the columns of its status item joined in, which is where `status_value` comes
 * from.
 */
type ContactRow = WithJoined<Contact, 'status', StandardListItem>;

/** The people at the accounts that the user knows. */
@Component({
  selector: 'page-contacts',
  imports: [ListPageComponent],
  template: `
    <app-list-page
      [list]="this"
      title="contacts.label"
      heading="contacts.myContacts"
      emptyText="contacts.message.info.noContacts"
      loadingText="contacts.message.info.loadingMore"
      [columns]="columns"
      (picked)="navigateToContact($event)"
    />
  `,
})
export class ContactsPage extends SearchListBase<Contact, ContactRow> {
  /**
   * Each value has to be a column of the row, whether the contact's own or a joined one.
   */
  readonly columns: ListColumn<ContactRow>[] = [
    { title: 'contacts.form.name', value: 'full_name', width: 2 },
    { title: 'contacts.form.initials', value: 'initials', tabletOnly: true },
    { title: 'contacts.form.title', value: 'title', tabletOnly: true },
    { title: 'contacts.form.jobTitle', value: 'job_title', width: 2 },
    { title: 'contacts.form.phone', value: 'phone', width: 2 },
    { title: 'contacts.form.mobile', value: 'mobile', width: 2 },
    { title: 'contacts.form.email', value: 'email', width: 3 },
    { title: 'contacts.form.status', value: 'status_value' },
  ];

  protected readonly dataSetService = inject(AccountContactService);
  protected override readonly followsSyncs = true;
  private readonly router = inject(Router);
  /**
   * The column that the search text is compared with; contacts are found by their number as well.
   */
  override searchPropertyName = 'full_name';
  override relations = contactJoins;
  /**
   * `live()` keeps deleted contacts out of the rows and the count.
   */
  override whereQuery = { ...allOf(live()), orderBy: { sort: 'full_name' } };

  constructor() {
    super();
    // The event name is the one the detail page sets as `savedEvent`. The reload reads the list
    // afresh, so a changed name also moves to its new place in the order.
    this.subscribers.push(this.events.subscribe('contact:saved', () => this.reload()));
  }

  /**
   * The row travels in the address under `contact`, the parameter that the detail page reads.
   */
  async navigateToContact(contact: ContactRow): Promise<void> {
    await this.router.navigate(['/contacts/detail'], { queryParams: recordParams('contact', contact) });
  }
}
