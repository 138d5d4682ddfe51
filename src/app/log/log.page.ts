import { Component, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  IonButton,
  IonButtons,
  IonContent,
  IonHeader,
  IonItem,
  IonLabel,
  IonList,
  IonListHeader,
  IonToolbar,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { LogLevel, type LogMessage } from '../../core/log-message';
import { LoggerService } from '../../core/logger.service';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';

const SCROLL_MS = 300;

@Component({
  selector: 'page-log',
  imports: [
    AppToolbarComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonItem,
    IonLabel,
    IonList,
    IonListHeader,
    IonToolbar,
    TranslatePipe,
  ],
  templateUrl: './log.page.html',
  styleUrl: './log.page.css',
})
export class LogPage {
  private readonly logger = inject(LoggerService);
  private readonly content = viewChild.required(IonContent);

  protected readonly loggerMessages = signal([...this.logger.getLogger()]);

  constructor() {
    this.logger.written
      .pipe(takeUntilDestroyed())
      .subscribe(entry => this.loggerMessages.update(entries => [...entries, entry]));
  }

  clear(): void {
    this.loggerMessages.set([]);
  }

  goToTop(): Promise<void> {
    return this.content().scrollToTop(SCROLL_MS);
  }

  goToBottom(): Promise<void> {
    return this.content().scrollToBottom(SCROLL_MS);
  }

  getCssClass({ level, levelName }: LogMessage): string {
    return level === LogLevel.TRACE ? '' : levelName;
  }

  toggleShowInfo(entry: LogMessage): void {
    entry.isCollapsed = !entry.isCollapsed;
  }
}
