import { openScreen } from '../../testing/screen';
import { RichTextComponent } from './rich-text.component';

test('what the editor marks with styles still shows, and nothing in a text runs', async () => {
  const html =
    '<p style="text-align: center;">Two <span style="text-decoration: underline;">thin</span> coats</p>' +
    '<img src="x" onerror="alert(1)"><a href="javascript:alert(1)">more</a><script>alert(1)</script>';
  const screen = await openScreen(RichTextComponent, { inputs: { html } });
  const { innerHTML } = screen.element.querySelector('app-rich-text, [ng-version]')!;
  expect(innerHTML).toContain('<p align="center">Two <span><u>thin</u></span> coats</p>');
  expect(innerHTML).not.toMatch(/onerror|<script|"javascript:/);
});
