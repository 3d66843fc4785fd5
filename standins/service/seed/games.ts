/*
 * Adds the list of games to the world, with pictures drawn from each name. Other seeders find a
 * game by its exact name, so a renamed game loses its link to guilds and to people's activity
 * icons.
 */
import { picture } from '../art/picture.ts';
import type { World } from '../world.ts';

/**
 * The two numbers are the smallest and the largest party. The process names are the executables of
 * the game, and some games have more than one.
 */
const GAMES: [name: string, slug: string, players: [number, number], processes: string[], tags: string[]][] = [
  [
    '英雄联盟',
    'league-of-legends',
    [2, 5],
    ['League of Legends.exe', 'LeagueClientUx.exe'],
    ['排位赛', '大乱斗', '匹配', '双排', '五排', '上分', '娱乐'],
  ],
  [
    '三角洲行动',
    'delta-force',
    [2, 3],
    ['DeltaForceClient-Win64-Shipping.exe'],
    ['烽火地带', '全面战场', '机密航天', '摸金', '护航', '新手友好'],
  ],
  [
    '无畏契约',
    'valorant',
    [2, 5],
    ['VALORANT-Win64-Shipping.exe'],
    ['竞技模式', '极速模式', '黄金局', '铂金局', '五排'],
  ],
  ['永劫无间', 'naraka', [2, 3], ['NarakaBladepoint.exe'], ['三排', '双排', '天人之战', '振刀练习', '排位赛']],
  [
    '绝地求生',
    'pubg',
    [2, 4],
    ['TslGame.exe'],
    ['艾伦格', '米拉玛', '萨诺', '荣都', '经典模式', '排位模式', 'TPP（第三人称）', 'FPP（第一人称）'],
  ],
  ['反恐精英2', 'cs2', [2, 5], ['cs2.exe'], ['优先排位', '休闲', '五排', '死斗热身']],
  ['Apex英雄', 'apex-legends', [2, 3], ['r5apex.exe', 'r5apex_dx12.exe'], ['三排', '排位赛', '休闲', '固排']],
  ['星露谷物语', 'stardew-valley', [2, 8], ['Stardew Valley.exe'], ['联机农场', '休闲', '长期档']],
  ['双人成行', 'it-takes-two', [2, 2], ['ItTakesTwo.exe'], ['找搭子', '通关', '第一次玩']],
  ['饥荒联机版', 'dont-starve-together', [2, 6], ['dontstarve_steam_x64.exe'], ['联机', '长期档', '新手友好']],
];

/**
 * Ids count up from 1 while sort_order counts down from 100, so the first row has the highest
 * value. Inserting a row renumbers those after it.
 */
export function addGames(world: World): void {
  GAMES.forEach(([name, slug, [min_players, max_players], process_names, tags], index) => {
    world.games.push({
      id: index + 1,
      name,
      slug,
      icon_url: picture.emblem(name),
      cover_url: picture.scene(name),
      process_names,
      min_players,
      max_players,
      sort_order: 100 - index,
      tags,
    });
  });
}
