import { cpSync, existsSync, globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { installPackages, ROOT, run } from './tools.mjs';

const version = process.argv[2] ?? '';
const [, isSalesForce, ...numbers] = /^(sfa-)?(\d+)\.(\d+)\.(\d+)$/.exec(version) ?? [];
if (!numbers.length) {
  console.error(
    'npm run packages -- sfa-1.4.0 prepares the sales-force edition, npm run packages -- 1.4.0 the CRM one.',
  );
  process.exit(1);
}
const name = isSalesForce ? 'Tarvik SFA' : 'Brisco';
/** Devices take a package only in place of one with a lower number. */
const build = numbers.reduce((sum, part) => sum * 1000 + Number(part), 0);

const ANDROID_PERMISSIONS = {
  ACCESS_COARSE_LOCATION: '',
  ACCESS_FINE_LOCATION: '',
  CAMERA: '',
  READ_EXTERNAL_STORAGE: ' android:maxSdkVersion="32"',
  WRITE_EXTERNAL_STORAGE: ' android:maxSdkVersion="29"',
};
/** Older ones cannot read the app. Android phones are told by `src/assets/check-engine.js`. */
const OLDEST_IOS = '16.4';
const IOS_REASONS = {
  NSCameraUsageDescription: 'Photos that you take document visits, surveys and specifications.',
  // Nobody is asked for this one, but the position plugin's code could, so Apple wants a reason.
  NSLocationAlwaysAndWhenInUseUsageDescription: 'Your position is noted when you check in at a customer.',
  NSLocationWhenInUseUsageDescription: 'Your position is noted when you check in at a customer.',
  NSPhotoLibraryAddUsageDescription: 'Photos that you take are kept in your library too.',
  NSPhotoLibraryUsageDescription: 'You can add photos from your library to visits, surveys and specifications.',
};

function must(isDone) {
  if (!isDone) process.exit(1);
}

function edit(file, ...changes) {
  const path = join(ROOT, file);
  const edited = changes.reduce(
    (text, [pattern, replacement]) => {
      if (text.search(pattern) < 0) throw new Error(`${file} has no ${pattern}`);
      return text.replace(pattern, replacement);
    },
    readFileSync(path, 'utf8'),
  );
  writeFileSync(path, edited);
}

installPackages();
must(run('ng', ['build']));
for (const platform of ['android', 'ios']) {
  must(run('cap', [existsSync(join(ROOT, platform)) ? 'sync' : 'add', platform]));
}

const resources = 'android/app/src/main/res';
for (const file of globSync(`${resources}/drawable*/splash.png`, { cwd: ROOT })) rmSync(join(ROOT, file));
cpSync(join(ROOT, 'device/android'), join(ROOT, resources), { recursive: true });
edit(`${resources}/values/strings.xml`, [/(name="(?:app_name|title_activity_main)">)[^<]*/g, `$1${name}`]);
edit(
  'android/app/build.gradle',
  [/versionCode .*/, `versionCode ${build}`],
  [/versionName .*/, `versionName "${version}"`],
);
const permissions = Object.entries(ANDROID_PERMISSIONS).map(
  ([permission, limit]) => `    <uses-permission android:name="android.permission.${permission}"${limit} />\n`,
);
edit(
  'android/app/src/main/AndroidManifest.xml',
  [
    /android:allowBackup="\w+"(\s+android:dataExtractionRules="[^"]*")?/,
    'android:allowBackup="false"\n        android:dataExtractionRules="@xml/data_extraction_rules"',
  ],
  [/( *<uses-permission [^>]*INTERNET" \/>\n)[^]*(?=<\/manifest>)/, `$1${permissions.join('')}`],
);

const images = 'ios/App/App/Assets.xcassets';
for (const [folder, image] of Object.entries({ 'AppIcon.appiconset': 'icon.png', 'Splash.imageset': 'splash.png' })) {
  for (const file of globSync(`${images}/${folder}/*.png`, { cwd: ROOT })) {
    cpSync(join(ROOT, 'device/ios', image), join(ROOT, file));
  }
}
const reasons = Object.entries(IOS_REASONS).map(([key, text]) => `\t<key>${key}</key>\n\t<string>${text}</string>\n`);
edit(
  'ios/App/App/Info.plist',
  [/(<key>CFBundleDisplayName<\/key>\s*<string>)[^<]*/, `$1${name}`],
  [
    /(\t<key>NS\w+UsageDescription<\/key>\n\t<string>.*<\/string>\n)*<\/dict>\n<\/plist>/,
    `${reasons.join('')}</dict>\n</plist>`,
  ],
);
// The file plugin wants it; Apple's store refuses packages without.
cpSync(join(ROOT, 'device/ios/PrivacyInfo.xcprivacy'), join(ROOT, 'ios/App/App/PrivacyInfo.xcprivacy'));
const beside = line => line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replaceAll('2FAD976', '2FAD977');
edit(
  'ios/App/App.xcodeproj/project.pbxproj',
  [/(.* config\.xml .*\n)(.* PrivacyInfo\.xcprivacy .*\n)?/g, (_, line) => line + beside(line)],
  [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = "${version}";`],
  [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${build};`],
  [/IPHONEOS_DEPLOYMENT_TARGET = .*;/g, `IPHONEOS_DEPLOYMENT_TARGET = ${OLDEST_IOS};`],
);
console.log(`\n${name} ${version} is ready in android and ios.`);
