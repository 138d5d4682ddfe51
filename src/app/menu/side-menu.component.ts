import { Component, ElementRef, inject } from '@angular/core';
import {
  IonButton,
  IonContent,
  IonFooter,
  IonHeader,
  IonIcon,
  IonItem,
  IonLabel,
  IonList,
  IonTitle,
  IonToolbar,
  MenuController,
  NavController,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cloudDownloadOutline, logOutOutline, personCircle } from 'ionicons/icons';
import { UnsentRecords } from '../../background/unsent-records';
import { environment } from '../../core/environment';
import { UnsavedInput } from '../../ui/unsaved/unsaved-input';
import { AppConductor } from '../app-conductor';
import type { MenuItem } from './menu-items';
import { MenuNavigation } from './menu-navigation';

@Component({
  selector: 'app-side-menu',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.css',
})
export class SideMenuComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly menu = inject(MenuController);
  private readonly navigation = inject(NavController);
  private readonly menuNavigation = inject(MenuNavigation);
  private readonly unsavedInput = inject(UnsavedInput);

  protected readonly conductor = inject(AppConductor);
  protected readonly unsent = inject(UnsentRecords);
  protected readonly environment = environment.environment;
  protected readonly icons = { cloudDownloadOutline, logOutOutline, personCircle };

  async navigateTo(item: MenuItem): Promise<void> {
    // The page is there by the time the menu has slid away.
    await Promise.all([this.close(), this.menuNavigation.open(item)]);
  }

  async toUserDetail(): Promise<void> {
    await this.close();
    await this.navigation.navigateForward('/sfa/user-detail');
  }

  async openLog(): Promise<void> {
    await this.close();
    await this.navigation.navigateForward('/log');
  }

  async logout(): Promise<void> {
    await this.close();
    if (await this.unsavedInput.mayLeave(true)) await this.conductor.logout();
  }

  /** A menu that still slides in can't be closed yet. */
  private async close(): Promise<void> {
    const menu = this.element.closest('ion-menu');
    if (menu && !(await menu.isOpen())) {
      await new Promise(opened => menu.addEventListener('ionDidOpen', opened, { once: true }));
    }
    await this.menu.close();
  }
}
