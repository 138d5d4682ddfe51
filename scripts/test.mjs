import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { installBrowser, installPackages, run } from './tools.mjs';

installPackages();
installBrowser();

const folder = mkdtempSync(join(tmpdir(), 'tests-'));
const total = { passed: 0, failed: 0 };

function count(passed, failed) {
  total.passed += passed;
  total.failed += failed;
}

function check(name, command, args) {
  console.log(`\n== ${name}`);
  count(...(run(command, args) ? [1, 0] : [0, 1]));
}

/** A run that ends without a report, or failed although no test did, counts as a failure. */
function tests(name, command, args) {
  console.log(`\n== ${name}`);
  const report = join(folder, `${name.replaceAll(' ', '-')}.json`);
  const succeeded = run(command, args(report));
  try {
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'));
    for (const { name: file, assertionResults } of testResults) {
      const failed = assertionResults.filter(({ status }) => status === 'failed');
      for (const { fullName, failureMessages } of failed)
        console.log(`FAILED ${file}: ${fullName}\n${failureMessages}`);
    }
    count(numPassedTests, numFailedTests || (succeeded ? 0 : 1));
  } catch {
    count(0, 1);
  }
}

const reporters = report => ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];

check('Lint and types', 'npm', ['run', '--silent', 'lint']);
check('Production build', 'ng', ['build', '--no-progress']);
tests('Engine tests', 'vitest', report => ['run', ...reporters(report)]);
tests('Screen tests', 'ng', report => [
  'test',
  '--watch=false',
  '--no-progress',
  '--reporters=json',
  `--output-file=${report}`,
]);
tests('End-to-end tests', 'vitest', report => ['run', '--config', 'tests/vitest.config.ts', ...reporters(report)]);

rmSync(folder, { recursive: true });
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exitCode = total.failed ? 1 : 0;
