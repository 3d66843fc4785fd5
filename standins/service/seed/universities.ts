/*
 * Provides the directory of universities and founds communities for some of them. The directory is
 * computed once on loading, from handwritten names followed by each pairing of a kind of school
 * with a place. The communities are then filled with consecutive runs of already seeded users, so
 * users must be in the world first.
 */
import { picture } from '../art/picture.ts';
import { addGuild, furnish, join } from '../rules/guilds.ts';
import type { World } from '../world.ts';

/**
 * Ids follow position: these twelve take 1 to 12, and the first generated name, 锦江工业大学, gets 13. A
 * row inserted here shifts the ids after it.
 */
const NAMED = [
  ['滨江理工大学', '浙江省', '杭州市'],
  ['南湖师范大学', '浙江省', '嘉兴市'],
  ['云岭农业大学', '云南省', '昆明市'],
  ['渤海工程学院', '天津市', '天津市'],
  ['松江科技大学', '黑龙江省', '哈尔滨市'],
  ['岭南传媒学院', '广东省', '广州市'],
  ['巴山医科大学', '重庆市', '重庆市'],
  ['天山大学', '新疆维吾尔自治区', '乌鲁木齐市'],
  ['金陵外国语学院', '江苏省', '南京市'],
  ['东湖信息大学', '湖北省', '武汉市'],
  ['鹭岛大学', '福建省', '厦门市'],
  ['秦川交通大学', '陕西省', '西安市'],
];

const PLACES = [
  ['锦江', '四川省', '成都市'],
  ['橘洲', '湖南省', '长沙市'],
  ['琴屿', '山东省', '青岛市'],
  ['巢湖湾', '安徽省', '合肥市'],
  ['漓水', '广西壮族自治区', '桂林市'],
  ['白塔', '甘肃省', '兰州市'],
  ['汾水', '山西省', '太原市'],
  ['星海湾', '辽宁省', '大连市'],
  ['花溪', '贵州省', '贵阳市'],
  ['嵩阳', '河南省', '郑州市'],
  ['椰风', '海南省', '海口市'],
  ['青山湖', '江西省', '南昌市'],
];
const KINDS = '工业大学 师范学院 财经大学 美术学院 体育学院 医学院 航空学院 职业技术学院 政法大学'.split(' ');

/** 120 of them: more than one page of the directory. */
export const UNIVERSITIES = [
  ...NAMED,
  ...KINDS.flatMap((kind) => PLACES.map(([place, ...region]) => [`${place}${kind}`, ...region])),
].map(([name = '', province = '', city = ''], index) => ({ id: index + 1, name, province, city }));

/** The communities of the other universities; the first university's is seeded with the guilds. */
const OPEN: [university: string, description: string, members: number][] = [
  ['南湖师范大学', '下课就开黑，晚上十一点熄灯前收工。', 38],
  ['松江科技大学', '外面零下二十度，不如在宿舍五排。', 44],
  ['岭南传媒学院', '电竞社官方社区，解说和导播长期招新。', 27],
  ['东湖信息大学', '写完代码再上分，校赛每学期一次。', 31],
  ['鹭岛大学', '暂无简介', 4],
  ['秦川交通大学', '校队训练赛每周三、周六晚上八点。', 19],
];

export function addUniversities(world: World): void {
  const students = [...world.users.values()].filter((user) => user.id >= 2251);
  for (const [index, [name, description, count]] of OPEN.entries()) {
    // `splice` removes the users it hands out, so nobody lands in two of these communities. The
    // count includes the owner: 38 means one owner and 37 members. Once the users run out, the
    // remaining communities are skipped.
    const [owner, ...members] = students.splice(0, count);
    if (!owner) continue;
    const university = UNIVERSITIES.find((one) => one.name === name)?.id;
    // The id comes from the position in the list, 201 for the first, so a skipped community leaves
    // a gap.
    const guild = addGuild(world, owner, {
      id: String(201 + index),
      name,
      description,
      avatar: picture.crest(name),
      cover_image: picture.campus(name, university),
      university_id: university ?? null,
      allow_external_students: name !== '秦川交通大学',
    });
    for (const member of members) join(world, guild, member);
    furnish(world, guild);
  }
}
