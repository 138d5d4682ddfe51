import { Component, inject, signal } from '@angular/core';
import { IonContent, IonHeader, IonIcon, IonItem, IonList, IonSearchbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { chevronDown, chevronUp, documentOutline, folderOutline } from 'ionicons/icons';
import { addressBelow } from '../../core/address';
import { environment } from '../../core/environment';
import { officeViewOf } from '../../core/office-view';
import type { Document, DocumentFolder } from '../../data/entities/tasks';
import { InAppBrowser } from '../../platform/in-app-browser';
import { DocumentFoldersService } from '../../services/crm/document-folders.service';
import { DocumentsService } from '../../services/crm/documents.service';
import { BasePage } from '../../ui/base/base-page';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { ListEndComponent } from '../../ui/list/list-end.component';
import { MemoryList } from '../../ui/list/memory-list';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';

interface ShownFolder {
  folder: DocumentFolder;
  documents: Document[];
}

/** The maker's standards for stores: folders of documents, which open outside the app. */
@Component({
  selector: 'retail-standard',
  imports: [
    AppToolbarComponent,
    CardComponent,
    IonContent,
    IonHeader,
    IonIcon,
    IonItem,
    IonList,
    IonSearchbar,
    ListEndComponent,
    PageColumnComponent,
    TranslatePipe,
  ],
  templateUrl: './retail-standard.page.html',
  styleUrl: './retail-standard.page.css',
})
export class RetailStandardPage extends BasePage {
  readonly list = new MemoryList(
    () => this.getFiles(),
    ({ folder }) => folder.name ?? '',
    Infinity,
  );
  readonly searchTerm = signal('');
  readonly expanded = signal<ReadonlySet<string>>(new Set());
  readonly icons = { chevronDown, chevronUp, documentOutline, folderOutline };

  private readonly browser = inject(InAppBrowser);
  private readonly documents = inject(DocumentsService);
  private readonly folders = inject(DocumentFoldersService);

  override ionViewWillEnter(): void {
    this.expanded.set(new Set());
    void this.list.reload();
  }

  async getFiles(): Promise<ShownFolder[]> {
    const [folders, documents] = await Promise.all([this.folders.findLocalP(), this.documents.findLocalP()]);
    const ofFolder = Map.groupBy(documents, ({ folder_id }) => folder_id);
    return folders.map(folder => ({ folder, documents: ofFolder.get(folder.id!) ?? [] }));
  }

  toggle({ uuid }: DocumentFolder): void {
    const expanded = new Set(this.expanded());
    if (!expanded.delete(uuid)) expanded.add(uuid);
    this.expanded.set(expanded);
  }

  /** What is searched for shows without a tap on its folder. */
  isOpen(shown: ShownFolder): boolean {
    return this.expanded().has(shown.folder.uuid) || (!!this.searchTerm().trim() && !!this.found(shown).length);
  }

  found({ documents }: ShownFolder): Document[] {
    const term = this.searchTerm().trim().toLowerCase();
    return documents.filter(({ name }) => name.toLowerCase().includes(term));
  }

  /** "MM-DD HH:mm", as the server counts. */
  changedAt({ updated_at }: Document): string | undefined {
    return updated_at?.slice(5, 16);
  }

  async openFile({ uuid, mime }: Document): Promise<void> {
    const { api } = environment;
    const document_url = `${addressBelow(`${api.baseUrl}/${api.prefix}/documents`, uuid)}/download`;
    if (mime === 'application/pdf') {
      void this.logger.debug({ section: 'retail-standard', document_url }, 'Showing pdf file');
      await this.browser.openExternal(document_url);
      return;
    }
    const office_view_url = officeViewOf(document_url);
    void this.logger.debug({ section: 'retail-standard', document_url, office_view_url }, 'Loading office file');
    await this.browser.open(office_view_url, { clearCache: true });
  }
}
