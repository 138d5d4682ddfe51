import { Component, DOCUMENT, inject } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonButton } from '@ionic/angular/ion-button';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceInformation } from '../platform/device-information';
import { DevicePermissions } from '../platform/device-permissions';
import { SqlStore } from '../platform/sqlite/sql-store';
import { SystemBars } from '../platform/system-bars';
import { showThatChoicesGoOn } from '../ui/overlay/half-row';
import { keepPageBehindDialogs, showFrontToScreenReaders } from '../ui/overlay/front-dialog';
import { AppStarter } from './app-starter';
import { SideMenuComponent } from './menu/side-menu.component';
import { PromptEntryDirective } from '../ui/prompt-entry.directive';

const STATUS_BAR_COLOR = '#0078b9';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonButton, IonMenu, IonRouterOutlet, PromptEntryDirective, SideMenuComponent, TranslatePipe],
  templateUrl: './app-root.component.html',
  styleUrl: './app-root.component.css',
  host: { '(document:ionAlertWillPresent)': 'showThatChoicesGoOn($event)' },
})
export class AppRootComponent {
  private readonly device = inject(DeviceInformation);
  private readonly systemBars = inject(SystemBars);
  private readonly permissions = inject(DevicePermissions);
  private readonly document = inject(DOCUMENT);

  protected readonly showThatChoicesGoOn = showThatChoicesGoOn;
  protected readonly starter = inject(AppStarter);
  protected readonly sqlStore = inject(SqlStore);

  constructor() {
    showFrontToScreenReaders();
    keepPageBehindDialogs();
    void this.prepareDevice();
    void this.starter.startWhenNeeded();
  }

  /** Somebody else may have signed in there meanwhile, so nothing of this page may go on. */
  protected startAnew(): void {
    this.document.location.reload();
  }

  /**
   * Ionic marks what has the focus when a page is left, and goes back to the first mark that it finds there. An older
   * one would scroll the page away from what the user came from.
   */
  protected keepLatestFocus({ target }: Event): void {
    const marked = (target as Element).closest('.ion-page')?.querySelectorAll('[ion-last-focus]') ?? [];
    for (const element of marked) element.removeAttribute('ion-last-focus');
  }

  private async prepareDevice(): Promise<void> {
    await this.device.ready();
    await this.systemBars.styleStatusBar(STATUS_BAR_COLOR);
    await this.systemBars.hideSplash();
    await this.permissions.requestStorageRead();
  }
}
