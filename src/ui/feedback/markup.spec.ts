import { asMessage, markup } from './markup';

test('texts stay texts, in markup and without', () => {
  const name = `<img src="x" onerror='run()'> & Co`;
  expect(asMessage(name)).toEqual({ message: name });
  const subject = markup`<b>${name}</b>`;
  const { message } = asMessage(markup`${'1 < 2'}<br />${subject}${null}`);
  expect(message).toBe('1 &lt; 2<br /><b>&lt;img src=&quot;x&quot; onerror=&#39;run()&#39;&gt; &amp; Co</b>');
});
