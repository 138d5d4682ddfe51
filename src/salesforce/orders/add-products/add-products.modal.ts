/*
 * Lets the user search the products of one price list, narrow them by filters, colour or two
 * switches, and collect quantities in a cart. A change to the selection sets its signals and
 * reloads. If the list is narrowed, lookUp runs first and its product ids go into the query; if
 * not, the rows load first and lookUp only fills in the filters and colours afterwards. Two
 * LatestLoad guards drop the results of loads that a newer one has overtaken. The cart is separate
 * from the list, so choices outlast a change of rows.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton, IonChip, IonContent, IonIcon, IonToggle, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { caretDown, caretUp, close, colorPaletteOutline, cubeOutline } from 'ionicons/icons';
import type { Account } from '../../../data/entities/accounts';
import type { Product, ProductColor, ProductFilter } from '../../../data/entities/orders';
import type { LeftJoinSpec, LocalRuleQuery } from '../../../data/sql/rule-query';
import { AccountService } from '../../../services/accounts/account.service';
import { allOf, among, is, live, where } from '../../../data/sql/rules';
import { filtersBelow, type ProductFilterTree } from '../../../services/products/product-filter-tree';
import { PricelistService } from '../../../services/products/pricelist.service';
import { ProductFilterService } from '../../../services/products/product-filter.service';
import { ProductService } from '../../../services/products/product.service';
import { LatestLoad } from '../../../ui/base/latest-load';
import { SearchListBase } from '../../../ui/base/search-list-base';
import { FooterButtonComponent } from '../../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../../ui/header/popup-header.component';
import { ListEndComponent } from '../../../ui/list/list-end.component';
import { ListSearchComponent } from '../../../ui/list/list-search.component';
import { reply } from '../../../ui/overlay/reply';
import { permissions } from '../../../ui/permissions/permissions';
import { AmountPipe } from '../../../ui/pipes/amount.pipe';
import type { ChosenProduct } from '../order-lines';
import { ProductTooltipPopover } from '../product-tooltip.popover';
import { SelectColorPopup } from '../select-color.popup';
import { StepperComponent } from '../../../ui/form/stepper.component';
import { leadingFilters, offeredIds, type ProductSets } from './offered-products';
import { ProductCart } from './product-cart';

/** Pixels of the list that were moved away. */
const FOLDS_AFTER = 60;

/**
 * Stands in for a root filter without a stored tree, so the search goes on without testing for
 * null.
 */
const EMPTY_TREE: ProductFilterTree = { graph: new Map(), parentPaths: new Map() };

/** What the modal reads once: the account's shop and the trees of the filters. */
interface Surroundings {
  account: Account | null;
  /**
   * Null means that products are not restricted by store type.
   */
  storeTypeId: number | null;
  /**
   * By the id of the root filter.
   */
  trees: Map<number, ProductFilterTree>;
}

/** Finds products of the order's price list and collects quantities of them. */
@Component({
  selector: 'add-products',
  imports: [
    AmountPipe,
    FooterButtonComponent,
    IonButton,
    IonChip,
    IonContent,
    IonIcon,
    IonToggle,
    IonToolbar,
    ListEndComponent,
    ListSearchComponent,
    PopupHeaderComponent,
    StepperComponent,
    TranslatePipe,
  ],
  templateUrl: './add-products.modal.html',
  styleUrl: './add-products.modal.css',
})
export class AddProductsModal extends SearchListBase<Product> {
  readonly accountId = input.required<number>();
  readonly pricelistId = input.required<number>();
  /** Products that are not offered. */
  readonly selectedProducts = input<number[]>([]);
  /**
   * The cart is reduced to pairs of id and quantity, so other fields of a product play no part
   * here.
   */
  readonly reply = reply<{ products: ChosenProduct[] }>(() =>
    this.cart.products().map(({ id, quantity }) => [id, quantity]),
  );

  readonly icons = { caretDown, caretUp, close, colorPaletteOutline, cubeOutline };
  readonly may = permissions(
    'order_add_product_show_color_filter_tarvik_sfa_app',
    'order_product_use_store_type_relationship_tarvik_sfa_app',
  );
  readonly cart = new ProductCart();
  readonly selectedColor = signal<ProductColor | null>(null);
  /** From a root filter down; each is a child of the one before. */
  readonly selectedFilters = signal<ProductFilter[]>([]);
  readonly productFilters = signal<ProductFilter[]>([]);
  readonly showRecentlyOrderedProducts = signal(false);
  readonly showUnfilteredProducts = signal(false);
  /**
   * Found out once with the surroundings, before the switch is used.
   */
  readonly hasUnfilteredProducts = signal(false);
  readonly collapseHeader = signal(false);
  /**
   * Replaced when the price list has ended, so an empty list gives that reason.
   */
  readonly emptyText = signal('addProducts.noProdFound');
  readonly isSwitched = computed(() => this.showRecentlyOrderedProducts() || this.showUnfilteredProducts());
  /**
   * Decides whether lookUp has to finish before the rows are read. The search term is not part of
   * it: with only a term typed, offered stays null.
   */
  readonly isNarrowed = computed(
    () => this.isSwitched() || this.selectedFilters().length > 0 || !!this.selectedColor(),
  );
  override uses_wild_card_searches = true;

  protected readonly dataSetService = inject(ProductService);
  private readonly accounts = inject(AccountService);
  private readonly filters = inject(ProductFilterService);
  private readonly pricelists = inject(PricelistService);
  /**
   * Guards whole reloads, while lookups guards the search for filters and colours, which is
   * started from two places.
   */
  private readonly lists = new LatestLoad();
  private readonly lookups = new LatestLoad();
  private hasFolded = false;
  /**
   * Undefined until the first prepareQuery. It is then kept, so later reloads do not read the
   * account and trees again.
   */
  private surroundings?: Surroundings;
  private availableColorIds: number[] | null = null;
  /**
   * Null sets no limit on the ids. An empty array is different: the selection matches nothing, and
   * the rule is still added because an empty array is truthy.
   */
  private offered: number[] | null = null;

  /**
   * Reads fields that prepareQuery fills, so it gives the right rules only after that has
   * finished. Grouping by id keeps a product to one row when the join finds several links.
   */
  override getWhereQuery(): LocalRuleQuery {
    const storeType = this.surroundings?.storeTypeId;
    const rules = [
      live(),
      where('id', 'not in', this.selectedProducts()),
      is('pricelist_id', this.pricelistId()),
      ...(storeType ? [is('store_type.store_type_id', storeType)] : []),
      ...(this.offered ? [among('id', this.offered)] : []),
    ];
    return { ...allOf(...rules), groupBy: 'id', orderBy: { sort: 'name', order: 'ASC' } };
  }

  override getRelations(): LeftJoinSpec[] {
    // Must test the same value as getWhereQuery. A rule on store_type without this join would name
    // a table that is not in the query.
    if (!this.surroundings?.storeTypeId) return [];
    const links = { table: 'product_store_types', alias: 'store_type', property: 'product_id', joinProperty: 'id' };
    // No columns are needed, as the join only serves the store type rule.
    return [{ ...links, columns: [] }];
  }

  async onSelectColor(): Promise<void> {
    // Offers the colours found by the last lookUp. Closing the popup without a choice gives
    // undefined, and then the earlier colour stays and nothing is reloaded.
    const color = (await this.overlays.open(SelectColorPopup, { filterByIds: this.availableColorIds }))?.color;
    if (!color) return;
    this.selectedColor.set(color);
    await this.reload();
  }

  /**
   * The two switches and the cart are left as they are.
   */
  onClearFilters(): Promise<void> {
    this.selectedColor.set(null);
    this.selectedFilters.set([]);
    this.searchTerm = '';
    return this.reload();
  }

  /**
   * Gets the signal itself, so one method serves both switches. The filter path is dropped because
   * it was chosen in a different set of products; the colour stays.
   */
  onToggle(shown: typeof this.showUnfilteredProducts, isOn: boolean): Promise<void> {
    shown.set(isOn);
    this.selectedFilters.set([]);
    return this.reload();
  }

  onFilterSelect(filter: ProductFilter): Promise<void> {
    // A new array is needed, since a signal sees no change when the same array is altered.
    this.selectedFilters.update(path => [...path, filter]);
    return this.reload();
  }

  onRemoveFilter(): Promise<void> {
    // Takes off the deepest filter: Inside, Matt becomes Inside. An empty path stays empty.
    this.selectedFilters.update(path => path.slice(0, -1));
    return this.reload();
  }

  /** Once the list moves it takes their room, until the user is back at its top. */
  async foldFilters({ target }: Event): Promise<void> {
    // The content element does not scroll itself; its inner element does, and that is reached
    // asynchronously.
    const list = await (target as HTMLIonContentElement).getScrollElement();
    if (list.scrollTop <= 0 && this.hasFolded) {
      this.hasFolded = false;
      this.collapseHeader.set(false);
    }
    // A short list would fit by then and be back at its top at once.
    const goesOn = list.scrollHeight > 2 * list.clientHeight;
    // With a visible height of 600 the header folds from 60 pixels on, and only if the content is
    // taller than 1200. Right after unfolding, scrollTop is at most 0, so the same event cannot
    // fold it again.
    if (this.collapseHeader() || list.scrollTop < FOLDS_AFTER || !goesOn) return;
    this.hasFolded = true;
    this.collapseHeader.set(true);
  }

  showTooltip({ description }: Product, event: Event): void {
    void this.overlays.openPopover(ProductTooltipPopover, { description }, event);
  }

  close(): Promise<void> {
    return this.reply.answer({ products: this.cart.products() });
  }

  /** Without anything that narrows the list its rows need not wait for what it could be narrowed by. */
  override async reload(): Promise<void> {
    // Taken before the first await, so a later reload makes this one outdated. An outdated one
    // stops after its rows and touches neither the cart nor the lookups.
    const isNewest = this.lists.begin();
    await super.reload();
    if (!isNewest()) return;
    this.cart.startRows();
    // A narrowed list has already had its lookUp in prepareQuery, so this is for the other case
    // only.
    if (!this.isNarrowed()) await this.lookUp();
  }

  protected override async prepareQuery(): Promise<void> {
    // If the read fails nothing is assigned, and the next reload tries again.
    this.surroundings ??= await this.readSurroundings();
    // The wait matters: the query needs the ids of this lookUp. Without narrowing, ids left from
    // an earlier selection have to go, or they would still limit the list.
    if (this.isNarrowed()) await this.lookUp();
    else this.offered = null;
  }

  /** Finds the matching products, and the filters and colours that lead on from them. */
  private async lookUp(): Promise<void> {
    const isNewest = this.lookups.begin();
    // Relies on prepareQuery having read the surroundings first.
    const { storeTypeId, trees } = this.surroundings!;
    const [root] = this.selectedFilters();
    const last = this.selectedFilters().at(-1);
    // A chosen path lies within the tree of its root, so only that one is searched. Without a path
    // the trees of all roots are used.
    const searched = root ? [trees.get(root.id!) ?? EMPTY_TREE] : [...trees.values()];
    const color = this.selectedColor();
    // The three reads do not depend on each other and run together. When a filter is chosen,
    // searched holds exactly its root's tree, so the first entry is the right graph. No filter
    // gives an empty id list, and findFilterChildren without an id gives the roots.
    const [match, children, switched] = await Promise.all([
      this.dataSetService.getProductFilters({
        productSearchTerm: this.searchTerm.trim(),
        productFilterIds: last ? filtersBelow(last.id!, searched[0].graph) : [],
        productColorId: color?.id,
        storeTypeId,
      }),
      this.filters.findFilterChildren(last?.id),
      this.readSwitchedSets(this.surroundings!),
    ]);
    // A slower, older answer ends here. The fields below are set without another wait, so they
    // always come from the same lookup.
    if (!isNewest()) return;
    this.availableColorIds = match.colorIds;
    this.productFilters.set(leadingFilters(children, match.filterIds, searched));
    // Asks again whether the list is narrowed, so that an ordinary list is left without a limit on
    // ids.
    this.offered = this.isNarrowed() ? offeredIds({ matching: match.productIds, ...switched }, !!color) : null;
  }

  /**
   * A switch that is off gives undefined, which differs from one that is on and finds nothing.
   */
  private async readSwitchedSets({ account, storeTypeId }: Surroundings): Promise<Omit<ProductSets, 'matching'>> {
    const shop = { id: account?.id ?? null, store_type_id: storeTypeId };
    return {
      recent: this.showRecentlyOrderedProducts()
        ? await this.dataSetService.getRecentlyOrderedProductIds(shop)
        : undefined,
      unfiltered: this.showUnfilteredProducts() ? await this.dataSetService.getUnfilteredProductsIds(shop) : undefined,
    };
  }

  private async readSurroundings(): Promise<Surroundings> {
    const [account, roots, hasEnded] = await Promise.all([
      this.accounts.findOneLocalP({ id: this.accountId() }),
      this.filters.findFilterChildren(),
      this.pricelists.hasEnded(this.pricelistId()),
    ]);
    if (hasEnded) this.emptyText.set('addProducts.pricelistEnded');
    const byStoreType = this.may().order_product_use_store_type_relationship_tarvik_sfa_app;
    // Becomes null without the permission, without an account or when the account has no store
    // type. The join and the rule are then both left out.
    const storeTypeId = (byStoreType && account?.store_type_id) || null;
    // A tree not cached yet reads as empty and stays so while these surroundings are kept.
    const read = async (filterId: number) => (await this.filters.getRootFilterMetaData({ filterId })) ?? EMPTY_TREE;
    // The trees are read side by side, yet the map keeps the order of the roots.
    const trees = new Map(await Promise.all(roots.map(async ({ id }) => [id!, await read(id!)] as const)));
    // Asks by store type alone, without the account, because only the existence of such products
    // matters here.
    const unfiltered = await this.dataSetService.getUnfilteredProductsIds({ store_type_id: storeTypeId });
    this.hasUnfilteredProducts.set(unfiltered.length > 0);
    return { account, storeTypeId, trees };
  }
}
