import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'com.varnhold.fieldsales',
  appName: 'Tarvik SFA',
  webDir: 'www',
  plugins: {
    // The app takes it away as soon as it can show something.
    SplashScreen: { launchAutoHide: false },
    CapacitorSQLite: { androidIsEncryption: false, iosIsEncryption: false },
  },
};

export default config;
