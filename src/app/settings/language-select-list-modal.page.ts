import { Component, inject, input } from '@angular/core';
import { IonContent, IonItem, IonRadio, IonRadioGroup, ModalController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { Language } from '../../services/users/language-list';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';

@Component({
  selector: 'page-language-select-list-modal',
  imports: [IonContent, IonItem, IonRadio, IonRadioGroup, PopupHeaderComponent, TranslatePipe],
  templateUrl: './language-select-list-modal.page.html',
  styleUrl: './language-select-list-modal.page.css',
})
export class LanguageSelectListModalPage {
  private readonly modalController = inject(ModalController);

  readonly languages = input.required<Language[]>();
  readonly selectedLanguage = input.required<string>();

  async onSelectLanguage(code: string): Promise<void> {
    if (code !== this.selectedLanguage()) await this.dismiss(code);
  }

  async dismiss(selectedLanguage = this.selectedLanguage()): Promise<void> {
    await this.modalController.dismiss({ selectedLanguage });
  }
}
