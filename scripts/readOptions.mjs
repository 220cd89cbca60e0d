import { parseArgs } from 'node:util';

/** What a command was given. Whoever asks for help, or gives something else, reads what it takes. */
export function readOptions(help, { options, ...config }) {
  try {
    const all = { ...options, help: { type: 'boolean', short: 'h' } };
    const given = parseArgs({ ...config, options: all });
    if (!given.values.help) return given;
  } catch (error) {
    console.error(`${error.message}\n`);
    process.exitCode = 1;
  }
  console.log(help);
  process.exit();
}
