/**
 * Measures what the game promises to do quickly; `npm run bench -- delta` measures the rows of that name only.
 * Most figures are ratios taken within one run, so that they mean the same on any machine. Nothing fails here.
 */
import { filesIn } from './site/files.ts';

/** One promise: a file in tools/bench that exports it as its default. */
export interface Bench {
  /** May tell more once it is measured. */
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
  const bench = ((await import(`../${file}`)) as { default: Bench }).default;
  const { unit, budget } = bench;
  try {
    const figure = await bench.measure();
    const mark = figure <= budget ? ' ' : '!';
    console.log(`${mark} ${figure.toFixed(2).padStart(6)} ${unit} (at most ${budget}): ${bench.what}`);
  } catch (error) {
    console.log(`?        could not be measured: ${bench.what} (${(error as Error).message.split('\n')[0]})`);
  }
}
