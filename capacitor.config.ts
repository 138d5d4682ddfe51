import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'com.varnhold.fieldsales',
  appName: 'Tarvik SFA',
  webDir: 'www',
  plugins: {
    // The app takes it away as soon as it can show something.
    SplashScreen: { launchAutoHide: false },
    CapacitorSQLite: {
      androidIsEncryption: false,
      iosIsEncryption: false,
      // The plugin keeps a folder of its own out of the backups of the phone, but not the one it takes otherwise.
      iosDatabaseLocation: 'Library/CapacitorDatabase',
    },
  },
};

export default config;
