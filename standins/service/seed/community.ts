import type { World } from '../world.ts';

export function community(_world: World): void {}
