// Phones that get no updates may have an engine that cannot even read the app: the user is told instead of seeing nothing.
// Old engines read this file, so it keeps to their language.
(function () {
  if (window.CSS && CSS.supports('container-type', 'size')) return;
  function tell() {
    location.replace('assets/outdated.html');
  }
  // On a device the splash screen would stay in front.
  if (window.Capacitor && Capacitor.nativePromise) Capacitor.nativePromise('SplashScreen', 'hide', {}).then(tell, tell);
  else tell();
})();
