import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { add, trashOutline } from 'ionicons/icons';
import { SyncService } from '../../background/sync.service';
import type { VisitPlanTemplate } from '../../data/entities/visits';
import { allOf, live } from '../../data/sql/rules';
import { VisitPlanTemplateService } from '../../services/visits/visit-plan-template.service';
import { BasePage } from '../../ui/base/base-page';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { ListFilters } from '../../ui/list/list-filters';
import { ListPageComponent } from '../../ui/list/list-page.component';
import { MemoryList } from '../../ui/list/memory-list';
import { permissions } from '../../ui/permissions/permissions';
import { FilterTemplatesComponent } from './filter-templates.modal';
import { TemplateRowComponent } from './template-row.component';

/** Named weeks of store visits, from which plans are filled. */
@Component({
  selector: 'template-list',
  imports: [FooterButtonComponent, IonButton, IonIcon, ListPageComponent, TemplateRowComponent, TranslatePipe],
  template: `
    <app-list-page [list]="list" title="templateList.label" [filters]="filters" (picked)="toDetail($event)">
      <ng-template let-template><app-template-row [template]="template" /></ng-template>
      <ng-template #actions let-template>
        @if (!isBlocked()) {
          <ion-button
            fill="clear"
            color="danger"
            [attr.aria-label]="('buttons.delete' | translate) + ': ' + template.name"
            (click)="deleteVisitTemplates(template)"
          >
            <ion-icon slot="icon-only" [icon]="icons.delete" aria-hidden="true" />
          </ion-button>
        }
      </ng-template>
      @if (may().visit_planning_brisco_app) {
        <app-footer-button
          [text]="'templateList.new' | translate"
          [icon]="icons.add"
          [disabled]="isBlocked()"
          (press)="toDetail()"
        />
      }
    </app-list-page>
  `,
})
export class TemplateListPage extends BasePage {
  readonly may = permissions('visit_planning_brisco_app');
  readonly filters = new ListFilters<{ filterDays: number[] }>({ filterDays: [] }, days =>
    this.overlays.open(FilterTemplatesComponent, days),
  );
  readonly list = new MemoryList<VisitPlanTemplate>(
    () => this.readTemplates(),
    ({ name }) => name ?? '',
  );
  readonly icons = { add, delete: trashOutline };

  private readonly router = inject(Router);
  private readonly syncService = inject(SyncService);
  private readonly templates = inject(VisitPlanTemplateService);

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers = (['view:update', 'visit-template:upserted'] as const).map(name =>
      this.events.subscribe(name, () => void this.list.reload()),
    );
    void this.list.reload();
  }

  /** While a long sync runs, templates are neither made nor deleted. */
  isBlocked(): boolean {
    return this.syncService.isDbWritingEventsBlocked();
  }

  /** Without a template a new one is made. */
  toDetail(template?: VisitPlanTemplate): Promise<boolean> {
    return this.router.navigate(['/sfa/template-list/template-detail', ...(template ? [template.uuid] : [])]);
  }

  async deleteVisitTemplates(template: VisitPlanTemplate): Promise<void> {
    if (!(await this.utility.confirmRemoval('templateList.message.dialog.visitPlanTemplate', 'common.buttons.ok')))
      return;
    await this.attempt(async () => {
      await this.templates.deleteP(template);
      this.utility.presentI18nToast('templateList.message.info.deletedSucceed', 'success');
    }, 'deleting-visit-plan-template');
    await this.list.reload();
  }

  private async readTemplates(): Promise<VisitPlanTemplate[]> {
    const { filterDays } = this.filters.values();
    const orderBy = { sort: 'name', order: 'ASC' } as const;
    const templates = await this.templates.findLocalWhereP({ ...allOf(live()), orderBy });
    return templates.filter(
      ({ working_days }) => !filterDays.length || filterDays.some(day => working_days.includes(day)),
    );
  }
}
