import { afterRenderEffect, Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, NavigationEnd, Router } from '@angular/router';
import { IonIcon, IonRouterOutlet, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, map } from 'rxjs';
import { Network } from '../../platform/network';
import { SpecificationService } from '../../services/specifications/specification.service';
import { CurrentUser } from '../../services/users/current-user';
import { specificationTabs, type SpecificationTab } from './tab-list';
import { PromptEntryDirective } from '../../ui/prompt-entry.directive';
import { PageSubject } from '../../ui/toolbar/page-subject';

/** One specification: its pages, and the bar below them that leads from one to the other. */
@Component({
  selector: 'tabs',
  imports: [IonIcon, IonRouterOutlet, PromptEntryDirective, TranslatePipe],
  providers: [PageSubject],
  templateUrl: './specification-tabs.page.html',
  styleUrl: './specification-tabs.page.css',
})
export class SpecificationTabs {
  readonly tabs = signal<SpecificationTab[]>([]);
  /** Pages deeper down belong to the tab that they were opened from. */
  readonly currentTab = computed(() => {
    const [, below = ''] = this.address().split(this.uuid);
    return below.split(/[/?#]/)[1] ?? '';
  });

  private readonly bar = viewChild.required<ElementRef<HTMLElement>>('bar');
  private readonly route = inject(ActivatedRoute);
  private readonly navigation = inject(NavController);
  private readonly network = inject(Network);
  private readonly specificationService = inject(SpecificationService);
  private readonly currentUser = inject(CurrentUser);
  private readonly subject = inject(PageSubject);
  private readonly router = inject(Router);
  private readonly address = toSignal(
    this.router.events.pipe(
      filter(event => event instanceof NavigationEnd),
      map(event => event.urlAfterRedirects),
    ),
    { initialValue: this.router.url },
  );

  constructor() {
    // Entering comes only after the page inside is drawn.
    void this.filterTabsBasedOnPermissions();
    // On phones the bar is wider than the screen.
    afterRenderEffect(() => {
      this.tabs();
      this.currentTab();
      const current = this.bar().nativeElement.querySelector('[aria-current]');
      current?.scrollIntoView?.({ inline: 'center', block: 'nearest' });
    });
  }

  ionViewWillEnter(): void {
    void this.filterTabsBasedOnPermissions();
  }

  /** What is there is settled when the specification is opened: the bar never changes under the finger. */
  async filterTabsBasedOnPermissions(): Promise<void> {
    const [specification] = await Promise.all([
      this.specificationService.findOrFetch(this.uuid).catch(() => null),
      this.currentUser.loaded,
    ]);
    this.subject.name.set(specification?.name ?? null);
    const user = this.currentUser.user();
    const { online } = this.network;
    this.tabs.set(
      specificationTabs.filter(
        ({ permission, isWanted }) =>
          (!permission || user?.hasPermissions([permission])) &&
          (!isWanted || (!!specification && isWanted(specification, online))),
      ),
    );
  }

  async onChangeTab({ path }: SpecificationTab): Promise<void> {
    const address = ['/specifications/detail', this.uuid, path].filter(Boolean).join('/');
    await this.navigation.navigateRoot(address, { animated: false });
  }

  private get uuid(): string {
    return this.route.snapshot.paramMap.get('uuid')!;
  }
}
