/*
 * Supplies the Vietnamese territory: places with coordinates, streets and sales regions, plus the
 * parts and patterns from which names, telephone numbers and addresses can be put together. Each
 * place spreads one of four base objects and then writes its own fields, so whatever comes after
 * the spread wins over the base. Region ids must exist under sfa in regionsOfSales of
 * std-lists.ts. Weights are relative shares and no percentages: those of the family names add up
 * to 99 and those of the places to 304, so a draw has to go by the sum. Words in braces and "#"
 * signs are still unfilled here.
 */
import type { Territory } from './territory.ts';

// prettier-ignore
const southStreets = [
  'Cách Mạng Tháng Tám', 'Điện Biên Phủ', 'Lý Thường Kiệt', 'Nguyễn Thị Minh Khai', 'Lê Văn Sỹ', 'Hoàng Văn Thụ',
  'Quang Trung', 'Âu Cơ', 'Lạc Long Quân', 'Tô Hiến Thành', 'Nguyễn Oanh', 'Phan Văn Trị', 'Huỳnh Tấn Phát',
  'Nguyễn Trãi', 'Trường Chinh', 'Lũy Bán Bích', 'Kinh Dương Vương', 'Nguyễn Văn Linh',
];
// prettier-ignore
const northStreets = [
  'Giải Phóng', 'Nguyễn Trãi', 'Trường Chinh', 'Láng', 'Kim Mã', 'Cầu Giấy', 'Xuân Thủy', 'Minh Khai', 'Bạch Mai',
  'Ngọc Lâm', 'Lạc Long Quân', 'Quang Trung', 'Tôn Đức Thắng', 'Khâm Thiên', 'Hoàng Quốc Việt', 'Nguyễn Văn Cừ',
];
// prettier-ignore
const centralStreets = ['Trần Phú', 'Lê Duẩn', 'Hùng Vương', 'Ngô Quyền', 'Phan Châu Trinh', 'Nguyễn Tri Phương', '2 Tháng 9'];
/**
 * Streets for the smaller towns: the five places built on southEast, and Bắc Ninh, which takes
 * this list instead of the one of hanoi. All six refer to the same array, so a change in place
 * reaches each of them. Names recur between the lists, 'Hùng Vương' in centralStreets and 'Nguyễn
 * Văn Cừ' in northStreets, so a street name alone does not tell the city.
 */
const townStreets = ['Trần Hưng Đạo', 'Lê Lợi', 'Nguyễn Huệ', 'Hùng Vương', 'Lê Hồng Phong', 'Nguyễn Văn Cừ'];

/**
 * What the 17 districts of the city have in common; each adds district, postal code, coordinates
 * and weight. The constant has no type of its own, so a field missing here is reported only where
 * the places are checked against Territory. Its dial turns the fixedPhone pattern into '+84 28
 * #### ####', and region 50344 is 'Ho Chi Minh City' in the sales regions. The spread copies only
 * the top level, so the districts share one array of streets.
 */
const saigon = {
  city: 'Hồ Chí Minh',
  province: 'TP. Hồ Chí Minh',
  region: 50344,
  dial: 28,
  area: 'south',
  streets: southStreets,
};
/**
 * Base of eight city districts and also of Bắc Ninh, which replaces city, dial, province, region
 * and streets and keeps only the area 'north'. That works because its own fields follow the
 * spread; put before it, they would be overwritten by the values of Hà Nội. A field added here
 * reaches Bắc Ninh too, so check whether it has to be replaced there.
 */
const hanoi = { city: 'Hà Nội', province: 'Hà Nội', region: 50350, dial: 24, area: 'north', streets: northStreets };
/**
 * Leaves out city, province and dial, because its six places lie in five cities; each place has to
 * give them itself or it does not compile. The region is only a default: Huế replaces it with
 * 50405 and Buôn Ma Thuột with 50407. Forgetting that for a new place gives no error, it just
 * lands in 50406, the South Central Coast.
 */
const central = { region: 50406, area: 'central', streets: centralStreets };
/**
 * Has the same area as saigon, so the two together make up 'south': 17 + 5 = 22 places with a
 * weight of 120 + 31 = 151 out of 304. Area and region are separate divisions: Tân An and Mỹ Tho
 * replace the region with 50349, the Mekong Delta, but stay in 'south', which thereby spans three
 * sales regions. City, province and dial are again left to each place.
 */
const southEast = { region: 50347, area: 'south', streets: townStreets };

// prettier-ignore
export const vietnam: Territory = {
  places: [
    { ...saigon, district: 'Quận 1', postalcode: '71000', lat: 10.7757, lon: 106.6954, weight: 4 },
    { ...saigon, district: 'Quận 3', postalcode: '72400', lat: 10.7823, lon: 106.6844, weight: 5 },
    { ...saigon, district: 'Quận 5', postalcode: '72700', lat: 10.7557, lon: 106.6674, weight: 7 },
    { ...saigon, district: 'Quận 6', postalcode: '73100', lat: 10.7481, lon: 106.6352, weight: 5 },
    { ...saigon, district: 'Quận 7', postalcode: '72900', lat: 10.7365, lon: 106.7168, weight: 6 },
    { ...saigon, district: 'Quận 8', postalcode: '73000', lat: 10.7301, lon: 106.6346, weight: 5 },
    { ...saigon, district: 'Quận 10', postalcode: '72500', lat: 10.7726, lon: 106.6679, weight: 7 },
    { ...saigon, district: 'Quận 11', postalcode: '72600', lat: 10.763, lon: 106.6501, weight: 5 },
    { ...saigon, district: 'Quận 12', postalcode: '71500', lat: 10.8622, lon: 106.6463, weight: 8 },
    { ...saigon, district: 'Bình Thạnh', postalcode: '72300', lat: 10.8066, lon: 106.7041, weight: 9 },
    { ...saigon, district: 'Gò Vấp', postalcode: '71400', lat: 10.8387, lon: 106.6653, weight: 10 },
    { ...saigon, district: 'Phú Nhuận', postalcode: '72200', lat: 10.7992, lon: 106.6803, weight: 5 },
    { ...saigon, district: 'Tân Bình', postalcode: '72100', lat: 10.8015, lon: 106.6486, weight: 10 },
    { ...saigon, district: 'Tân Phú', postalcode: '72000', lat: 10.7901, lon: 106.6282, weight: 8 },
    { ...saigon, district: 'Bình Tân', postalcode: '71900', lat: 10.7653, lon: 106.6039, weight: 9 },
    { ...saigon, district: 'Thủ Đức', postalcode: '71300', lat: 10.8494, lon: 106.7587, weight: 12 },
    { ...saigon, district: 'Hóc Môn', postalcode: '71700', lat: 10.8845, lon: 106.592, weight: 5 },
    { ...southEast, district: 'Thủ Dầu Một', city: 'Thủ Dầu Một', dial: 274, province: 'Bình Dương', postalcode: '75100', lat: 10.9804, lon: 106.6619, weight: 8 },
    { ...southEast, district: 'Dĩ An', city: 'Dĩ An', dial: 274, province: 'Bình Dương', postalcode: '75300', lat: 10.9068, lon: 106.7694, weight: 6 },
    { ...southEast, district: 'Biên Hòa', city: 'Biên Hòa', dial: 251, province: 'Đồng Nai', postalcode: '76100', lat: 10.9574, lon: 106.8427, weight: 9 },
    { ...southEast, district: 'Tân An', city: 'Tân An', dial: 272, province: 'Long An', region: 50349, postalcode: '82100', lat: 10.5359, lon: 106.4087, weight: 4 },
    { ...southEast, district: 'Mỹ Tho', city: 'Mỹ Tho', dial: 273, province: 'Tiền Giang', region: 50349, postalcode: '84100', lat: 10.3656, lon: 106.3555, weight: 4 },
    { ...central, district: 'Hải Châu', city: 'Đà Nẵng', dial: 236, province: 'Đà Nẵng', postalcode: '50200', lat: 16.0602, lon: 108.2166, weight: 22 },
    { ...central, district: 'Thanh Khê', city: 'Đà Nẵng', dial: 236, province: 'Đà Nẵng', postalcode: '50300', lat: 16.0645, lon: 108.1873, weight: 20 },
    { ...central, district: 'Huế', city: 'Huế', dial: 234, province: 'Thừa Thiên Huế', region: 50405, postalcode: '49100', lat: 16.4637, lon: 107.5909, weight: 15 },
    { ...central, district: 'Quy Nhơn', city: 'Quy Nhơn', dial: 256, province: 'Bình Định', postalcode: '55100', lat: 13.7765, lon: 109.2237, weight: 14 },
    { ...central, district: 'Nha Trang', city: 'Nha Trang', dial: 258, province: 'Khánh Hòa', postalcode: '57100', lat: 12.2451, lon: 109.1943, weight: 20 },
    { ...central, district: 'Buôn Ma Thuột', city: 'Buôn Ma Thuột', dial: 262, province: 'Đắk Lắk', region: 50407, postalcode: '63100', lat: 12.6667, lon: 108.0383, weight: 14 },
    { ...hanoi, district: 'Ba Đình', postalcode: '11100', lat: 21.0338, lon: 105.8242, weight: 4 },
    { ...hanoi, district: 'Đống Đa', postalcode: '11500', lat: 21.0128, lon: 105.8271, weight: 6 },
    { ...hanoi, district: 'Cầu Giấy', postalcode: '11300', lat: 21.0322, lon: 105.7936, weight: 6 },
    { ...hanoi, district: 'Thanh Xuân', postalcode: '11400', lat: 20.9937, lon: 105.8114, weight: 6 },
    { ...hanoi, district: 'Hai Bà Trưng', postalcode: '11600', lat: 21.0059, lon: 105.8525, weight: 5 },
    { ...hanoi, district: 'Hoàng Mai', postalcode: '11700', lat: 20.9738, lon: 105.8533, weight: 6 },
    { ...hanoi, district: 'Long Biên', postalcode: '11800', lat: 21.0416, lon: 105.8907, weight: 5 },
    { ...hanoi, district: 'Hà Đông', postalcode: '12100', lat: 20.9674, lon: 105.7728, weight: 6 },
    { ...hanoi, district: 'Bắc Ninh', city: 'Bắc Ninh', dial: 222, province: 'Bắc Ninh', region: 50345, streets: townStreets, postalcode: '16100', lat: 21.1831, lon: 106.0663, weight: 4 },
  ],
  familyFirst: true,
  familyNames: [
    [38, 'Nguyễn'], [11, 'Trần'], [9, 'Lê'], [7, 'Phạm'], [5, 'Hoàng'], [4, 'Huỳnh'], [4, 'Phan'], [4, 'Vũ'], [4, 'Võ'],
    [3, 'Đặng'], [3, 'Bùi'], [2, 'Đỗ'], [2, 'Hồ'], [1, 'Ngô'], [1, 'Dương'], [1, 'Lý'],
  ],
  givenNames: [
    'Minh Anh', 'Quốc Bảo', 'Thị Bích', 'Văn Cường', 'Thị Dung', 'Tiến Dũng', 'Hoàng Giang', 'Thu Hà', 'Thị Hạnh',
    'Minh Hiếu', 'Thị Hoa', 'Văn Hùng', 'Thanh Huyền', 'Gia Huy', 'Đăng Khoa', 'Thị Kim', 'Ngọc Lan', 'Thùy Linh',
    'Văn Long', 'Thị Mai', 'Đức Mạnh', 'Hải Nam', 'Thúy Nga', 'Bảo Ngọc', 'Thị Nhung', 'Hồng Phúc', 'Minh Phương',
    'Anh Quân', 'Văn Sơn', 'Đức Tài', 'Thanh Tâm', 'Quang Thắng', 'Phương Thảo', 'Văn Thành', 'Thị Thu', 'Minh Trí',
    'Thanh Tùng', 'Anh Tuấn', 'Thị Vân', 'Quốc Việt', 'Hải Yến',
  ],
  tradeNames: [
    'Minh Phát', 'Hoàng Long', 'Tân Tiến', 'Phú Thịnh', 'Thành Đạt', 'Hưng Thịnh', 'An Khang', 'Đại Phát', 'Kim Ngân',
    'Ngọc Hà', 'Phương Nam', 'Thiên Phú', 'Tấn Lộc', 'Bảo Long', 'Hồng Phát', 'Quang Minh', 'Gia Phát', 'Vạn Lợi',
    'Tân Á', 'Nhật Quang', 'Hải Đăng', 'Đông Á', 'Trường Thịnh', 'Mỹ Hưng', 'Toàn Thắng', 'Việt Hưng', 'Phúc Lộc',
    'Thanh Bình', 'Hòa Phú', 'Anh Khôi', 'Đức Thịnh', 'Lộc Phát', 'Nam Thành', 'Sao Mai', 'Tiến Phát', 'Xuân Mai',
  ],
  nameForms: {
    store: ['Cửa hàng sơn {trade}', 'Đại lý sơn {trade}', 'Sơn {trade}', 'Cửa hàng VLXD {trade}'],
    largeStore: ['Siêu thị vật liệu {trade}', 'Trung tâm sơn {trade}'],
    wholesaler: ['Nhà phân phối {trade}', 'Công ty TNHH Phân phối {trade}'],
    painter: ['Đội sơn {person}', 'Dịch vụ sơn nhà {trade}'],
    contractor: ['Công ty TNHH Xây dựng {trade}', 'Công ty CP Đầu tư Xây dựng {trade}'],
    specifier: ['Kiến trúc {trade}', 'Công ty CP Thiết kế {trade}'],
    webshop: ['{trade} Online'],
  },
  warehouse: 'Kho {name}',
  phone: '+84 9## ### ###',
  fixedPhone: '+84 {dial} #### ####',
  domain: 'vn',
  vatNumber: '03########',
  address: '{housenumber} {street}, {district}, {city}',
};
