import { basename } from 'node:path';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Vitest goes by the durations of its last run, and in a fresh checkout by file size, which misjudges these. */
const LONG = [
  'lost-answers',
  'community-home',
  'real-sdks',
  'real-sdks-media',
  'accessibility',
  'rooms',
  'voice-panel',
  'companions',
  'voice-channel',
  'energy',
];

const isLong = ({ moduleId, project }: TestSpecification) =>
  project.name === 'application' && LONG.includes(basename(moduleId, '.test.ts'));

/** Starts the longest test files first, so that none of them is left running alone at the end. */
export class LongFilesFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}
