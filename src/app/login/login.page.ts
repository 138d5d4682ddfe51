import { Component, DOCUMENT, Injector, inject, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { keyOutline, personOutline } from 'ionicons/icons';
import { Events } from '../../core/events';
import { Feedback } from '../../core/feedback';
import { oneAtATime } from '../../core/one-at-a-time';
import { SystemBars } from '../../platform/system-bars';
import { AppStateService } from '../../services/users/app-state.service';
import { LacksDirective } from '../../ui/form/lacks.directive';
import { AppStarter } from '../app-starter';
import type { SignInService } from './sign-in.service';

@Component({
  selector: 'page-login',
  imports: [IonButton, IonContent, IonIcon, IonInput, LacksDirective, ReactiveFormsModule, TranslatePipe],
  templateUrl: './login.page.html',
  styleUrl: './login.page.css',
})
export class LoginPage implements OnDestroy {
  private readonly starter = inject(AppStarter);
  private readonly injector = inject(Injector);
  private readonly systemBars = inject(SystemBars);
  private readonly document = inject(DOCUMENT);
  private readonly feedback = inject(Feedback);
  private readonly logoutSubscription = inject(Events).subscribe('logout:finished', () => this.restart());

  protected readonly app = toSignal(inject(AppStateService).appInfo$);
  protected readonly icons = { keyOutline, personOutline };
  protected readonly credentials = new FormGroup({
    username: new FormControl('', { nonNullable: true, validators: [Validators.required, Validators.minLength(2)] }),
    password: new FormControl('', { nonNullable: true, validators: [Validators.required, Validators.minLength(6)] }),
  });

  constructor() {
    void inject(MenuController).enable(false);
  }

  ngOnDestroy(): void {
    this.logoutSubscription.unsubscribe();
  }

  async login(): Promise<void> {
    const { username, password } = this.credentials.getRawValue();
    if (this.credentials.valid) await this.signIn(service => service.login(username, password));
  }

  azureADLogin(): Promise<void> {
    return this.signIn(service => service.azureADLogin());
  }

  /** Whoever signs in is announced to the rest of the app, so that must be there first. */
  private readonly signIn = oneAtATime(async (way: (service: SignInService) => Promise<void>) => {
    try {
      await this.starter.start();
      await way(this.injector.get((await import('./sign-in.service')).SignInService));
    } catch (error) {
      await this.feedback.handleError(error, 'login', 'authentication.message.error.unsucessfulLogin');
    }
  });

  /** A fresh page is the surest way to leave nothing of the last user in memory. */
  private async restart(): Promise<void> {
    await this.systemBars.showSplash();
    this.document.location.reload();
  }
}
