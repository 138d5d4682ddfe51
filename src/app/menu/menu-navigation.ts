import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular';
import { LanguageService } from '../language.service';
import type { MenuItem } from './menu-items';

/** Leads to an entry of the menu, wherever it is drawn. */
@Injectable({ providedIn: 'root' })
export class MenuNavigation {
  private readonly languageService = inject(LanguageService);
  private readonly navigation = inject(NavController);

  async open({ route }: MenuItem): Promise<void> {
    await this.navigation.navigateRoot(route, { queryParams: { locale: this.languageService.appLanguageCode() } });
  }
}
