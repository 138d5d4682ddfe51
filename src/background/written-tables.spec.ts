import { globSync } from 'node:fs';
import ts from 'typescript';
import { RemoteModelService } from '../sync/remote-model.service';
import { createEngine } from '../testing/engine';
import { uploadingServices } from './due-records';

vi.setConfig({ testTimeout: 120_000 });

const PAGES = globSync('src/{app,crm,stores,specifications,visits,ui}/**/*.ts').filter(
  file => !/\.spec\.ts$|testing/.test(file),
);
const WRITES = /^(updateLocal|upsertLocalP?|insertInChunks|delete(LocalP?|P)?|softDeleteLocalP?)$/;
/** These store what the server has sent. */
const DOWNLOADS = /^(storeFromServer|sync|synchronise|quickSync|find|get|request)/;
const ADVICE =
  'These tables are changed as named, and never sent. Give the service of each a `twoWay` step in crm-sync-steps.ts; ' +
  'what is meant to stay on the device is taken out of `found` here, with the reason';
const ENGINE = /src\/(background|sync|data|core|platform)\//;

/** Follows every call that a class makes through services and helpers to the tables that it changes. */
class WrittenTables {
  /** Names of entity classes, each with a way from a page to the write. */
  readonly found = new Map<string, string>();
  private readonly program: ts.Program;
  private readonly checker: ts.TypeChecker;
  private readonly done = new Set<string>();

  constructor(private readonly files: string[]) {
    const host = { ...ts.sys, onUnRecoverableConfigFileDiagnostic: () => undefined };
    const { options } = ts.getParsedCommandLineOfConfigFile('tsconfig.json', { noEmit: true }, host)!;
    this.program = ts.createProgram(files, options);
    this.checker = this.program.getTypeChecker();
  }

  search(): this {
    for (const file of this.files) {
      this.program.getSourceFile(file)!.forEachChild(node => {
        if (!ts.isClassDeclaration(node)) return;
        const self = this.checker.getTypeAtLocation(node);
        this.noteEditedTable(self, node.name!.text);
        this.follow(node, self, [node.name!.text]);
      });
    }
    return this;
  }

  /** Pages with a form save by their base. */
  private noteEditedTable(page: ts.Type, name: string): void {
    const service = page.getProperty('draft') && page.getProperty('dataSetService');
    if (service) this.note(this.tableOf(this.checker.getTypeOfSymbol(service)), [name, 'save']);
  }

  private follow(node: ts.Node, self: ts.Type, path: string[]): void {
    if (ts.isCallExpression(node) && ts.isPropertyAccessExpression(node.expression)) {
      this.followCall(node.expression, self, path);
    }
    node.forEachChild(child => this.follow(child, self, path));
  }

  private followCall({ expression, name }: ts.PropertyAccessExpression, self: ts.Type, path: string[]): void {
    const isOwn = [ts.SyntaxKind.ThisKeyword, ts.SyntaxKind.SuperKeyword].includes(expression.kind);
    const type = isOwn ? self : this.checker.getTypeAtLocation(expression);
    const way = [...path, name.text];
    const table = this.tableOf(type);
    if (table && WRITES.test(name.text)) return this.note(table, way);
    if (DOWNLOADS.test(name.text)) return;
    const member = (isOwn && type.getProperty(name.text)) || this.checker.getSymbolAtLocation(name);
    for (const declaration of member?.declarations ?? []) {
      const { fileName } = declaration.getSourceFile();
      const key = `${fileName} ${declaration.pos} ${this.checker.typeToString(type)}`;
      if (!fileName.includes('/src/') || ENGINE.test(fileName) || this.done.has(key)) continue;
      this.done.add(key);
      declaration.forEachChild(child => this.follow(child, type, way));
    }
  }

  private tableOf(service: ts.Type): string | undefined {
    const modelType = service.getProperty('modelType');
    const [create] = modelType ? this.checker.getTypeOfSymbol(modelType).getConstructSignatures() : [];
    const row = create?.getReturnType();
    return row && !row.isTypeParameter() ? this.checker.typeToString(row) : undefined;
  }

  private note(table: string | undefined, way: string[]): void {
    if (table && !this.found.has(table)) this.found.set(table, way.join(' > '));
  }
}

test('every table that a page can change has a way to the server', async () => {
  const { get, openDatabase } = await createEngine();
  await openDatabase('ann');
  const services = uploadingServices.map(token => get(token)).filter(service => service instanceof RemoteModelService);
  const sent = new Set(services.map(({ modelType }) => modelType.name));
  const { found } = new WrittenTables(PAGES).search();
  // It only marks on this device what the user has planned.
  found.delete('CampaignTarget');
  expect(found.size).toBeGreaterThan(10);
  expect(Object.fromEntries([...found].filter(([table]) => !sent.has(table))), ADVICE).toEqual({});
});
