import { Component, ElementRef, inject, input, model } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { EditorComponent, HUGERTE_SCRIPT_SRC } from '@hugerte/hugerte-angular';
import { TranslateService } from '@ngx-translate/core';
import { environment } from '../../core/environment';
import { editorTexts } from './editor-texts';
import { cleanPasted } from './pasted-html';

type Init = NonNullable<EditorComponent['init']>;

/** The editor itself. Its script, which is large, comes from the app's own assets when the first one shows. */
@Component({
  selector: 'app-rich-text-editor',
  imports: [EditorComponent, FormsModule],
  providers: [{ provide: HUGERTE_SCRIPT_SRC, useValue: 'assets/hugerte/hugerte.min.js' }],
  template: `
    <span class="label">{{ label() }}</span>
    <editor [init]="init" [ngModel]="value()" (ngModelChange)="change($event)" (onInit)="isReady = true" />
  `,
  styleUrl: './rich-text-editor.component.css',
})
export class RichTextEditorComponent {
  readonly label = input.required<string>();
  readonly value = model<string | null>();

  /** What the editor makes of the text while it starts is no edit of the user. */
  protected isReady = false;
  protected readonly init: Init;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    const translate = inject(TranslateService);
    const language = translate.getCurrentLang() || 'en';
    const fontSize = getComputedStyle(document.documentElement).fontSize;
    this.init = {
      ...environment.richTextEditor.config,
      language,
      setup: editor => {
        editor.editorManager.addI18n(
          language,
          editorTexts((key, params) => translate.instant(key, params)),
        );
      },
      // Stored texts keep their letters and addresses.
      entity_encoding: 'raw',
      convert_urls: false,
      // Whoever writes to a site that the editor trusts would run his page inside the app.
      sandbox_iframes_exclusions: [],
      // A picture in a text would be sent with each change of it.
      paste_data_images: false,
      smart_paste: false,
      // Lists and bold words of some programs are recognised by their styles only; none of these stays.
      paste_remove_styles_if_webkit: false,
      paste_preprocess: (_editor, pasted) => {
        if (!pasted.internal) pasted.content = cleanPasted(pasted.content);
      },
      ui_mode: 'split',
      toolbar_mode: 'sliding',
      branding: false,
      elementpath: false,
      help_accessibility: false,
      iframe_aria_text: '',
      content_style: `body { font: ${fontSize}/1.4 system-ui, sans-serif; margin: 12px }`,
    };
  }

  protected change(html: string): void {
    if (!this.isReady) return;
    // Taps and keys stay in the editor's own document: this tells the form around it that somebody writes.
    this.host.dispatchEvent(new Event('input', { bubbles: true }));
    this.value.set(html);
  }
}
