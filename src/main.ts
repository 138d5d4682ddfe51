import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app/app.config';
import { AppRootComponent } from './app/app-root.component';

async function start(): Promise<void> {
  // Phones that get no updates any more; all others have it and load nothing.
  if (!('withResolvers' in Promise)) await import('./platform/older-engines');
  await bootstrapApplication(AppRootComponent, appConfig);
}

start().catch(error => console.error(error));
