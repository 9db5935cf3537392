/** China's provinces with their cities, as the options of a cascader. The table is loaded at the first use. */
export async function loadCities() {
  const { province_list, city_list } = (await import('@vant/area-data')).areaList
  const cities = Object.entries(city_list).map(([value, label]) => ({ value, label }))
  return Object.entries(province_list).map(([value, label]) => ({
    value,
    label,
    children: cities.filter((city) => city.value.startsWith(value.slice(0, 2))),
  }))
}
