/**
 * What the app and its packages use beyond the oldest engines that can read it: `src/assets/check-engine.js` turns away
 * Android's, `scripts/packages.mjs` states the iOS version.
 */
import 'core-js/es/array/to-reversed';
import 'core-js/es/array/to-sorted';
import 'core-js/es/array/to-spliced';
import 'core-js/es/array/with';
import 'core-js/es/map/group-by';
import 'core-js/es/object/group-by';
import 'core-js/es/promise/with-resolvers';
