/**
 * Measures the game against its speed budgets; `npm run bench -- delta` measures only rows with that name. Most results
 * are ratios within one run, so that they mean the same on every machine. Nothing fails here.
 */
import { filesIn } from './site/files.ts';

/** One budget; files in tools/bench export it as their default. */
export interface Bench {
  /** What is measured; may be completed once the result is known. */
  what: string;
  /** What the result is compared with. */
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
