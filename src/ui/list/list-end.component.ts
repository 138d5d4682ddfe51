import { Component, computed, effect, type ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline, cloudDownloadOutline, searchOutline } from 'ionicons/icons';
import { SyncService } from '../../background/sync.service';
import { LoadingComponent } from '../notice/loading.component';
import { NoticeComponent } from '../notice/notice.component';
import type { ListSource } from './list-source';

type List = Omit<ListSource<object>, 'searchTerm' | 'onInputSearchTerm'>;

/** Stands below the rows of a list: says that it loads, is empty or has failed, and fetches the next rows in time. */
@Component({
  selector: 'app-list-end',
  imports: [IonButton, LoadingComponent, NoticeComponent, TranslatePipe],
  templateUrl: './list-end.component.html',
  styleUrl: './list-end.component.css',
})
export class ListEndComponent {
  readonly list = input.required<List>();
  readonly loadingText = input('message.info.loading');
  readonly emptyText = input('common.empty');
  readonly isEmpty = computed(() => !this.list().dataSet().length);
  readonly icons = { failed: alertCircleOutline, empty: searchOutline, incomplete: cloudDownloadOutline };
  /** Until the first sync has ended, nothing found may mean nothing there yet. */
  readonly hasSynced = signal<boolean | undefined>(undefined);

  private readonly syncService = inject(SyncService);
  private readonly probe = viewChild.required<ElementRef<HTMLElement>>('probe');

  constructor() {
    effect(() => {
      if (this.isEmpty() && !this.list().isLoading()) void this.readLatestSync();
    });
    // Watching anew after each page also fills screens that are taller than a page, where nothing can be scrolled.
    effect(onCleanup => {
      const list = this.list();
      list.dataSet();
      if (!list.hasMore() || list.isLoading() || list.hasFailed()) return;
      const observer = new IntersectionObserver(([{ isIntersecting }]) => isIntersecting && void list.loadMoreData());
      observer.observe(this.probe().nativeElement);
      onCleanup(() => observer.disconnect());
    });
  }

  retry(): Promise<void> {
    return this.isEmpty() ? this.list().reload() : this.list().loadMoreData();
  }

  private async readLatestSync(): Promise<void> {
    this.hasSynced.set(!!(await this.syncService.getLatestSyncDateP()));
  }
}
