// The role entry pages: opened from a home screen they go straight on, in a browser tab they wait for the button.
const source = document.documentElement.dataset.source
const enter = () => {
  location.href = `/#/dashboard?changeSource=${source}`
}

if (matchMedia('(display-mode: browser)').matches || window.browser === true) {
  console.log('在浏览器中打开')
  document.querySelector('button').onclick = enter
} else {
  enter()
}
