/*
 * Lets a user mark, product group by product group, what a store has on its shelves during a
 * visit, and then complete the check. Entering the page finds the visit named in the route and
 * loads its rows through AvailabilityService, which makes them if there are none. A tap changes
 * the row on the screen first and is stored afterwards. Loads and taps share one LatestLoad, so
 * that a slow load cannot overwrite something newer.
 */
import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton, IonContent, IonIcon, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cameraOutline, checkmarkCircle, closeCircle, cubeOutline, ellipseOutline, imageOutline } from 'ionicons/icons';
import { oneAtATime } from '../../../core/one-at-a-time';
import { ProductClusterService } from '../../../services/products/product-cluster.service';
import { VisitService } from '../../../services/visits/visit.service';
import { BasePage } from '../../../ui/base/base-page';
import { LatestLoad } from '../../../ui/base/latest-load';
import { PageColumnComponent } from '../../../ui/card/page-column.component';
import { FooterButtonComponent } from '../../../ui/header/footer-button.component';
import { SalesHeaderComponent } from '../../../ui/header/sales-header.component';
import { NoticeComponent } from '../../../ui/notice/notice.component';
import { AvailabilityService, type CheckedCluster } from './availability.service';
import { CheckPictureModal } from './check-picture.modal';

const AGENDA = '/sfa-quenta/agenda';

interface Finding {
  icon: string;
  text: string;
  color: string;
}

const NOT_ANSWERED: Finding = { icon: ellipseOutline, text: 'availabilityCheck.notAnswered', color: 'medium' };
/**
 * The position is the value of is_available: 0 finds the first entry and 1 the second, so the
 * order must stay.
 */
const FINDINGS: Finding[] = [
  { icon: closeCircle, text: 'availabilityCheck.notAvailable', color: 'danger' },
  { icon: checkmarkCircle, text: 'availabilityCheck.available', color: 'success' },
];

/** Records which of the products that a store should have are on its shelves. */
@Component({
  selector: 'availability-check',
  imports: [
    FooterButtonComponent,
    IonButton,
    IonContent,
    IonIcon,
    NoticeComponent,
    PageColumnComponent,
    SalesHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './availability-check.page.html',
  styleUrl: './availability-check.page.css',
})
export class AvailabilityCheckPage extends BasePage {
  readonly icons = { cameraOutline, checkmarkCircle, cubeOutline, imageOutline };
  readonly agenda = AGENDA;
  readonly accountProductClusters = signal<CheckedCluster[]>([]);
  /** Why there is nothing to check; unknown until the first load. */
  readonly emptyText = signal('');

  /**
   * Read once, when the page is created. Without it no visit is looked up and the list stays
   * empty.
   */
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid');
  private readonly visits = inject(VisitService);
  private readonly availability = inject(AvailabilityService);
  private readonly images = inject(ProductClusterService);
  private readonly navigation = inject(NavController);
  private readonly loads = new LatestLoad();

  override async ionViewWillEnter(): Promise<void> {
    super.ionViewWillEnter();
    // Must be taken before the first await, so that a load or tap that starts later makes this one
    // outdated.
    const isLatest = this.loads.begin();
    const visit = this.uuid ? await this.visits.findOneLocalP({ uuid: this.uuid }) : null;
    const rows = visit ? await this.availability.load(visit) : [];
    // Checked after the last await and before either signal is set, so an outdated load changes
    // nothing.
    if (!isLatest()) return;
    this.accountProductClusters.set(rows);
    // A visit without a server id has to be synchronised first. The other text covers both a
    // missing visit and a store without expected products.
    this.emptyText.set(visit && !visit.id ? 'availabilityCheck.waitsForSync' : 'availabilityCheck.none');
  }

  findingOf({ is_available }: CheckedCluster): Finding {
    // Null is no index of FINDINGS, so it has to be sorted out before the lookup.
    return is_available === null ? NOT_ANSWERED : FINDINGS[is_available];
  }

  pictureOf({ product_cluster_name }: CheckedCluster): string | undefined {
    const image = this.images.getImage(product_cluster_name ?? '');
    // Without an image the result is no path at all, rather than one that ends in "undefined".
    return image && `assets/cluster-images/${image}`;
  }

  async toggleStatus(row: CheckedCluster): Promise<void> {
    // Called only to outdate a load that is under way. It may have read the rows before this tap
    // and would put the old answer back on the screen.
    this.loads.begin();
    // Quick taps come before the row is drawn anew.
    const before = this.accountProductClusters().find(({ uuid }) => uuid === row.uuid)!.is_available;
    // No answer and 1 both become 0, and 0 becomes 1. The first tap on an open row therefore says
    // not available.
    const after = before === 0 ? 1 : 0;
    this.show(row, after);
    try {
      await this.availability.setAvailable(row, after);
    } catch (error) {
      // The new answer was shown before it was stored, so a failure has to bring back the earlier
      // one, which may be null.
      this.show(row, before);
      await this.utility.handleError(error);
    }
  }

  async takePicture({ uuid, product_cluster_name }: CheckedCluster): Promise<void> {
    await this.overlays.open(CheckPictureModal, {
      accountProductClusterUuid: uuid,
      accountProductClusterName: product_cluster_name ?? '',
    });
  }

  readonly completeTask = oneAtATime(async () => {
    const rows = this.accountProductClusters();
    // Only null counts as open; 0 is an answer.
    if (rows.some(({ is_available }) => is_available === null)) {
      this.utility.presentI18nToast('availabilityCheck.message.warning.pleaseFillInMandatoryFields', 'warning');
      return;
    }
    // Comes before leaving, so the page stays open if saving fails. Only rows found available are
    // stamped.
    await this.availability.complete(rows);
    // The pop yields false when there is no page to return to, and then the agenda is opened
    // instead.
    if (!(await this.navigation.pop())) await this.navigation.navigateBack(AGENDA);
  });

  /**
   * Matches by uuid because a reload replaces the row objects. It builds a new array and a new
   * row, which is how the signal notices the change; a uuid that is no longer listed changes
   * nothing.
   */
  private show({ uuid }: CheckedCluster, is_available: number | null): void {
    this.accountProductClusters.update(rows =>
      rows.map(row => (row.uuid === uuid ? ({ ...row, is_available } as CheckedCluster) : row)),
    );
  }
}
