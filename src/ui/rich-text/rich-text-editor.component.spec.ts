import { cleanPasted } from './pasted-html';

const entry = (level: number, marker: string, text: string) =>
  `<p class=MsoListParagraph style='text-indent:-18.0pt;mso-list:l0 level${level} lfo1'><![if !supportLists]>` +
  `<span style='font-family:Symbol'><span style='mso-list:Ignore'>${marker}<span style='font:7.0pt "Times New Roman"'>` +
  `&nbsp; </span></span></span><![endif]>${text}<o:p></o:p></p>\n`;

test.each([
  {
    about: 'headings and marks stay, markup and styles of the other program go',
    pasted:
      '<html xmlns:o="urn:x"><head><style><!-- p.MsoNormal {margin:0} --></style></head><body lang=EN-GB><!--StartFragment-->' +
      '<h1 style="color:#2F5496">Front<o:p></o:p></h1><p class=MsoNormal><b style="mso-bidi-font-weight:normal">Two</b> ' +
      '<span lang=EN-GB>coats</span> (<a href="https://a.example/x">sheet</a>, <a href="file:///C:/x">own</a>)</p><!--EndFragment-->',
    kept: '<h1>Front</h1><p><b>Two</b> coats (<a href="https://a.example/x">sheet</a>, <a>own</a>)</p>',
  },
  {
    about: 'a table keeps its cells',
    pasted:
      '<table class=MsoTableGrid border=1><tr><td width=200 colspan=2><p class=MsoNormal>Wood</p></td></tr></table>',
    kept: '<table><tbody><tr><td colspan="2"><p>Wood</p></td></tr></tbody></table>',
  },
  {
    about: 'paragraphs with bullets and numbers become lists again',
    pasted:
      entry(1, '·', 'Sand') + entry(2, 'o', 'fine') + entry(1, '·', 'Prime') + entry(1, '1.', 'First') + '<p>End</p>',
    kept: '<ul><li>Sand<ul><li>fine</li></ul></li><li>Prime</li></ul><ol><li>First</li></ol><p>End</p>',
  },
  {
    about: 'a list that goes on after a paragraph keeps its numbers, in any script',
    pasted:
      entry(1, '2.', 'Sand') + '<p>Wait</p>' + entry(1, '3.', 'Prime') + '<p>Then</p>' + entry(1, '二、', 'Paint'),
    kept: '<ol start="2"><li>Sand</li></ol><p>Wait</p><ol start="3"><li>Prime</li></ol><p>Then</p><ol><li>Paint</li></ol>',
  },
  {
    about: 'words that are bold by their style stay so, the others do not become bold',
    pasted:
      '<b style="font-weight:normal;" id="copied"><p><span style="font-weight:400">Two </span>' +
      '<span style="font-weight:700;font-style:italic">thin</span></p></b>',
    kept: '<p>Two <i><b>thin</b></i></p>',
  },
  {
    about: 'what is struck out or raised by its style stays so, in cells too',
    pasted:
      '<p>12 m<span style="vertical-align:super">2</span> <span style="text-decoration:line-through">red</span> <strike>dear</strike></p>' +
      '<table><tr><td style="font-weight:bold;vertical-align:bottom">RAL</td></tr></table>',
    kept: '<p>12 m<sup>2</sup> <s>red</s> <strike>dear</strike></p><table><tbody><tr><td><b>RAL</b></td></tr></tbody></table>',
  },
  {
    about: 'headings of Word in a browser stay headings',
    pasted: '<div><p role="heading" aria-level="2" class="Paragraph"><span>Front</span></p></div>',
    kept: '<div><h2>Front</h2></div>',
  },
  {
    about: 'the parts of a web page do not run together',
    pasted: '<section>Gloss</section><center>Matt</center><figure><figcaption>Door</figcaption></figure>next',
    kept: '<div>Gloss</div><div>Matt</div><div><div>Door</div></div>next',
  },
  {
    about: 'what reviewers remark or strike out does not reach the customer',
    pasted:
      '<p>Paint<span class=MsoCommentReference><![if !supportAnnotations]><a href="#_msocom_1">[JB1]</a><![endif]></span> ' +
      '<del cite="mailto:Jan" datetime="2026-01-01">cheap </del><ins cite="mailto:Jan">once</ins></p>' +
      "<div style='mso-element:comment-list'><div style='mso-element:comment'><p>They never pay</p></div></div>",
    kept: '<p>Paint once</p>',
  },
  {
    about: 'no picture, frame or form comes along',
    pasted:
      '<p>a<img src="file:///C:/clip_image001.png"><img src="data:image/png;base64,AAAA"><v:shape><v:imagedata src="x"/></v:shape></p>' +
      '<iframe src="https://a.example"></iframe><form action="https://a.example"><input name=password><button>Send</button>b</form>',
    kept: '<p>a</p>b',
  },
])('pasted: $about', ({ pasted, kept }) => {
  expect(cleanPasted(pasted).replaceAll('\n', '')).toBe(kept);
});
