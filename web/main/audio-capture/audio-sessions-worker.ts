/*
 * Writes the programs that are playing sound to standard output, as JSON.
 */
import { soundingPrograms } from './audio-sessions.ts';

process.stdout.write(JSON.stringify(soundingPrograms()));
