/**
 * Measures what the game promises to do quickly; `npm run bench -- delta` measures the rows of that name only.
 * Most figures are ratios taken within one run, so that they mean the same on any machine. Nothing fails here.
 */
import { filesIn } from './site/files.ts';

/** One promise: a file in tools/bench that exports it as its default. */
export interface Bench {
  what: string;
  /** What the figure is measured against. */
  unit: string;
  budget: number;
  measure: () => number | Promise<number>;
}

const wanted = process.argv.slice(2);
const files = filesIn('.', 'tools/bench').filter(
  (file) => !file.includes('/kit/') && (!wanted.length || wanted.some((name) => file.includes(name))),
);
for (const file of files) {
  const { what, unit, budget, measure } = ((await import(`../${file}`)) as { default: Bench }).default;
  try {
    const figure = await measure();
    const mark = figure <= budget ? ' ' : '!';
    console.log(`${mark} ${figure.toFixed(2).padStart(6)} ${unit} (at most ${budget}): ${what}`);
  } catch (error) {
    console.log(`?        could not be measured: ${what} (${(error as Error).message.split('\n')[0]})`);
  }
}
