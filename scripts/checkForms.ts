// What the server's methods get: the forms that are promised have types, made from the contract, and a handler
// either has one of them or names the fields that it takes. `npx tsx scripts/checkForms.ts --write` makes them anew.
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { sourceFiles } from './sourceFiles';

const CONTRACT = 'server/contract/methods.jsonl';
/** Methods that another server may call otherwise. */
const OWN_NAMES = 'server/contract/ownNames.txt';
const TYPES = 'server/core/forms/forms.ts';

/** What a form holds, by name; `*` stands for any other. */
interface Tree extends Map<string, Tree> {}

interface Method {
  method: string;
  beside: string[];
  json: string[];
  either?: string[];
}

/** Handlers get both sides of a form as one record, and a bare list under a name. */
function treeOf({ beside, json, either = [] }: Method) {
  const form: Tree = new Map();
  for (const path of [...beside, ...json, ...either]) {
    let tree = form;
    for (const name of path
      .replace(/^\[\]/, 'list[]')
      .replace(/^\.{3}.*/, '*')
      .split('.')) {
      const next: Tree = tree.get(name) ?? new Map();
      tree.set(name, next);
      tree = next;
    }
  }
  return form;
}

function typeOf(tree: Tree): string {
  const names = [...tree.keys()].filter((name) => name !== '*');
  const deep = names.filter((name) => tree.get(name)?.size || name.endsWith('[]'));
  const known = new Set(deep.map((name) => name.replace('[]', '')));
  const plain = names.filter((name) => !deep.includes(name) && !known.has(name));
  const fields = deep.map((name) => {
    const type = typeOf(tree.get(name) as Tree);
    return name.endsWith('[]') ? `${name.slice(0, -2)}?: (${type})[]` : `${name}?: ${type}`;
  });
  const parts = [
    plain.length && `Fields<${plain.map((name) => `'${name}'`).join('|')}>`,
    deep.length && `{ ${fields.join('; ')} }`,
    tree.has('*') && 'Open',
  ];
  return parts.filter(Boolean).join(' & ') || 'Open';
}

const methods: Method[] = readFileSync(CONTRACT, 'utf8')
  .trim()
  .split('\n')
  .map((line) => JSON.parse(line));
const types = `// Made by scripts/checkForms.ts from ${CONTRACT}.
import type { Fields, Open } from './form';

export interface Forms {
${methods.map((one) => `'${one.method}': ${typeOf(treeOf(one))};`).join('\n')}
}
`;
const formatted = execFileSync('npx', ['biome', 'format', `--stdin-file-path=${TYPES}`], {
  input: types,
  encoding: 'utf8',
  shell: process.platform === 'win32',
});

const faults: string[] = [];
if (process.argv.includes('--write')) writeFileSync(TYPES, formatted);
else if (readFileSync(TYPES, 'utf8') !== formatted) {
  faults.push(`${TYPES} isn't what ${CONTRACT} says: npx tsx scripts/checkForms.ts --write`);
}

/** A handler that reads its form, or hands it on, without a type for it. */
const UNTYPED = /const (\w+): Handler = (?:\w+\()*\((?:(?!_)\w+|\{[^}]*\.{3}\w+[^}]*\})[,)]/g;
for (const path of sourceFiles('server/**/methods/*.ts').filter((one) => !one.includes('.test.'))) {
  for (const [, name] of readFileSync(path, 'utf8').matchAll(UNTYPED)) {
    faults.push(
      `${path}: ${name} doesn't say what its form holds: Handler<Fields<'id' | 'text'>>, or HandlerOf<'vx-…'> ` +
        `for a method in ${CONTRACT}`,
    );
  }
}

/** How a device's copy comes is told in README.md. */
const known = new Set(['vx-syncdata', ...methods.map(({ method }) => method)]);
for (const name of readFileSync(OWN_NAMES, 'utf8').trim().split('\n')) known.add(name);
for (const path of sourceFiles('src/**/*.ts', 'src/**/*.tsx').filter(
  (one) => !one.includes('.test.'),
)) {
  for (const [, name] of readFileSync(path, 'utf8').matchAll(/'(vx-[\w.-]+)'/g)) {
    if (!known.has(name))
      faults.push(`${path}: ${name} is a name of our own: add it to ${OWN_NAMES}`);
  }
}
for (const fault of faults) console.error(fault);
process.exit(faults.length ? 1 : 0);
