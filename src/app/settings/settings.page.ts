import { Component, computed, inject, type OnInit, signal } from '@angular/core';
import { IonContent, IonHeader, IonItem, IonLabel, IonList, IonListHeader, ModalController } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { SyncService } from '../../background/sync.service';
import { DeleteObjectsService } from '../../background/delete-objects.service';
import { LoggerService } from '../../core/logger.service';
import { oneAtATime } from '../../core/one-at-a-time';
import { userKey } from '../../core/signed-in-user';
import { SubscriberBase } from '../../core/subscriber-base';
import type { User } from '../../data/entities/accounts';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { AuthService } from '../../services/users/auth.service';
import { type Language, LanguageList } from '../../services/users/language-list';
import { UtilityService } from '../../ui/feedback/utility.service';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { LanguageService } from '../language.service';
import { LanguageSelectListModalPage } from './language-select-list-modal.page';
import { relativeTimeOf } from '../../ui/pipes/relative-time';

@Component({
  selector: 'page-settings',
  imports: [AppToolbarComponent, IonContent, IonHeader, IonItem, IonLabel, IonList, IonListHeader, TranslatePipe],
  templateUrl: './settings.page.html',
  styleUrl: './settings.page.css',
})
export class SettingsPage extends SubscriberBase implements OnInit {
  private readonly utility = inject(UtilityService);
  private readonly logger = inject(LoggerService);
  private readonly storage = inject(KeyValueStorage);
  private readonly modalController = inject(ModalController);
  private readonly authService = inject(AuthService);
  private readonly languageService = inject(LanguageService);
  private readonly synchronisationService = inject(SyncService);
  private readonly deleteObjectsService = inject(DeleteObjectsService);
  private readonly registeredLanguages = inject(TranslateService).getLangs();

  protected readonly languages = Object.values(LanguageList).filter(({ code }) =>
    this.registeredLanguages.includes(code),
  );
  protected readonly selectedLanguage = signal('');
  protected readonly shownLanguage = computed<Language | undefined>(() =>
    this.languages.find(({ code }) => code === this.selectedLanguage()),
  );
  protected readonly latestSyncDate = signal('');
  protected readonly humanTime = computed(
    () => this.latestSyncDate() && relativeTimeOf(this.latestSyncDate(), this.inUserTimezone()),
  );
  /** Step of the running check for remote deletions; null while none runs. */
  protected readonly currentDeleteIndex = signal<number | null>(null);
  protected readonly totalOfModelsToCheck = this.deleteObjectsService.toDeleteLength();
  private readonly ask = oneAtATime((dialog: () => Promise<void>) => dialog());
  private loggedInUser: (User & { timezone?: string | null }) | null = null;

  async ngOnInit(): Promise<void> {
    this.subscribers.push(
      this.events.subscribe('delete-objects:update', () => this.readDeleteIndex()),
      this.events.subscribe('sync:finished', payload =>
        payload?.sync_type === 'full-sync' ? this.setLatestSyncDate() : undefined,
      ),
    );
    this.loggedInUser = await this.authService.getAuthenticatedUserP();
    await Promise.all([this.loadSelectedLanguage(), this.readDeleteIndex(), this.setLatestSyncDate()]);
  }

  onSelectLanguage(): Promise<void> {
    return this.ask(() => this.selectLanguage());
  }

  onSelectResetLatestSyncDate(): Promise<void> {
    return this.ask(async () => {
      if (!(await this.utility.confirm('settings.message.dialog.resetLatestSyncDate'))) return;
      await this.synchronisationService.resetLatestSyncDates();
      this.events.publish('sync:trigger');
    });
  }

  confirmResetUserData(): Promise<void> {
    return this.ask(async () => {
      if (await this.utility.confirm('settings.message.dialog.clearUserData', null, true)) await this.resetUserData();
    });
  }

  async initDeleteJob(): Promise<void> {
    if (!this.loggedInUser) return;
    this.utility.presentI18nToast('settings.message.dialog.deleteObjects.startJobs', 'success');
    await this.storage.set(userKey(this.loggedInUser.username, 'todelete.tmp'), '0');
    await this.readDeleteIndex();
  }

  private async selectLanguage(): Promise<void> {
    const modal = await this.modalController.create({
      component: LanguageSelectListModalPage,
      componentProps: { languages: this.languages, selectedLanguage: this.selectedLanguage() },
    });
    await modal.present();
    const { data } = await modal.onDidDismiss<{ selectedLanguage: string }>();
    if (data?.selectedLanguage) await this.changeLanguage(data.selectedLanguage);
  }

  private async changeLanguage(code: string): Promise<void> {
    const language = this.languages.find(known => known.code === code);
    void this.logger.debug(
      {
        section: 'settings',
        subsection: 'changeLanguage',
        code,
        language: language ? JSON.stringify(language) : 'Language not supported',
      },
      'User changed langage',
    );
    try {
      if (this.loggedInUser) await this.languageService.setLanguage(this.loggedInUser, code);
    } catch (error) {
      await this.utility.handleError(error, 'settings');
      return;
    }
    this.selectedLanguage.set(code);
    await this.languageService.setLocaleData(code);
    this.events.publish('lang:changed', code);
  }

  private async resetUserData(): Promise<void> {
    const overlay = await this.utility.presentI18nLoadingP('settings.message.dialog.clearUserData.loadingMessage');
    try {
      await this.synchronisationService.eraseUserData();
    } catch (error) {
      await this.utility.handleError(error, 'erase-user-data');
    } finally {
      await overlay.dismiss();
    }
  }

  private async loadSelectedLanguage(): Promise<void> {
    const stored = this.loggedInUser && (await this.languageService.getStoredLanguage(this.loggedInUser));
    this.selectedLanguage.set(stored ?? 'en');
  }

  private async readDeleteIndex(): Promise<void> {
    const key = userKey(this.loggedInUser?.username ?? '', 'todelete.tmp');
    const index = parseInt((await this.storage.get<string>(key)) ?? '', 10);
    this.currentDeleteIndex.set(Number.isNaN(index) ? null : index);
  }

  private async setLatestSyncDate(): Promise<void> {
    const utcDate = await this.synchronisationService.getLatestSyncDateP(this.loggedInUser ?? undefined);
    this.latestSyncDate.set(utcDate ? this.inUserTimezone(utcDate) : '');
  }

  private inUserTimezone(utcDate?: string): string {
    return this.utility.convertFromUTCToTimezone({ utcDate, timeZone: this.loggedInUser?.timezone || 'UTC' });
  }
}
